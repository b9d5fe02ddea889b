// Settings, reminders and what was opened today: kept as the client sends them.
#include <set>

#include "core/config/DailyConfig.h"
#include "engine/base/Format.h"
#include "practice/Practice.h"
#include "set.pb.h"

PRACTICE(c10916) { player.send(player.state<msg::s10916>()); }

PRACTICE(c10917) {
    // Only the keys that were sent change, the others keep their values, and there is no answer.
    for (const msg::SetValue& value : request.list())
        entryOf(*player.state<msg::s10916>().mutable_list(), value.key()).set_val(value.val());
}

PRACTICE(c10920) {
    auto& seen = player.today<msg::s10920>();
    // Type 0 asks for the list; any other type notes a point, once however often it is sent.
    if (request.type() == 0) player.send(seen);
    else if (std::ranges::find(seen.red_point_list(), request.red_point()) == seen.red_point_list().end())
        seen.add_red_point_list(request.red_point());
}

// The activities with hours of their own, and the hunts for bosses, as the daily window names them. What the player has chosen stays.
PRACTICE(c10252) {
    constexpr int kBossIds = 1000, kHardLevel = 200, kVip = 3;  // kVip: is reminded of hard ones
    auto& reminders = player.state<msg::s10252>();
    // The list is built anew from the configuration below, so the player's choices are saved by id
    // before it is cleared.
    std::set<int> active;
    for (const msg::PopMsg& reminder : reminders.pop_msg_list())
        if (reminder.is_active()) active.insert(reminder.pmsg_id());
    // An empty list means nobody has asked yet. Later the hours set through c10253 stay.
    if (reminders.pop_msg_list().empty()) reminders.set_begin_hour(8), reminders.set_end_hour(23);
    reminders.clear_pop_msg_list();
    for (const int list : {DailyConfig::Need, DailyConfig::Time})
        for (const int id : DailyConfig::getActListByIndex(list)) {
            const Value& row = DailyConfig::getDataById(id);
            const bool isBoss = row["form"].text() == "击杀Boss";
            if (!isBoss && row["openTime"].empty()) continue;
            msg::PopMsg& reminder = *reminders.add_pop_msg_list();
            // Bosses take their own id plus 1000, so 7 becomes 1007, while others go by
            // activityId. The id must be set before the next line looks it up among the active
            // ones.
            reminder.set_pmsg_id(isBoss ? kBossIds + id : row["activityId"].toInt());
            reminder.set_is_active(active.contains(reminder.pmsg_id()));
            reminder.set_vip_lev(row["lev"].toInt() >= kHardLevel ? kVip : 0);
            reminder.set_name(row["name"].text());
            for (const Value& day : row["week"].items()) reminder.add_days(day.toInt());
            std::string hours;
            // Only the start of each period is named, with two digits each: 9:05 and 19:30 become
            // "09:05、19:30". Without hours it is open all day.
            for (const Value& time : row["openTime"].items())
                hours += fmt::format("{}{:02}:{:02}", hours.empty() ? "" : "、", time.at(0).at(0).toInt(), time.at(0).at(1).toInt());
            reminder.set_time(hours.empty() ? "全天" : hours);
        }
    player.send(reminders);
}

PRACTICE(c10253) {
    auto& reminders = player.state<msg::s10252>();
    reminders.set_begin_hour(request.begin_hour());
    reminders.set_begin_minus(request.begin_minus());
    reminders.set_end_hour(request.end_hour());
    reminders.set_end_minus(request.end_minus());
    reminders.set_no_distrub(request.no_distrub());
    // Changes only reminders already in the list, which c10252 fills; an unknown id has no effect.
    for (const msg::PopMsgStatus& status : request.pmsg_status_list())
        for (msg::PopMsg& reminder : *reminders.mutable_pop_msg_list())
            if (reminder.pmsg_id() == status.pmsg_id()) reminder.set_is_active(status.is_active());
    player.send("s10253 {}");
}

PRACTICE(c10207) { player.send("s10207 {}"); }
