// Settings, reminders and what was opened today: kept as the client sends them.
#include "practice/Practice.h"
#include "set.pb.h"

// A role that has never set anything gets an empty list, as the state is made on first use.
PRACTICE(c10916) { player.send(player.state<msg::s10916>()); }

PRACTICE(c10917) {
    // Settings that the request doesn't name keep their values; new keys are added. The client
    // gets no answer.
    for (const msg::SetValue& value : request.list()) entryOf(*player.state<msg::s10916>().mutable_list(), value.key()).set_val(value.val());
}

// Type 0 asks for what was opened today; any other type reports one more, which is noted once
// however often it comes. The list starts empty on another day.
PRACTICE(c10920) {
    auto& seen = player.today<msg::s10920>();
    if (request.type() == 0) player.send(seen);
    else if (std::ranges::find(seen.red_point_list(), request.red_point()) == seen.red_point_list().end()) seen.add_red_point_list(request.red_point());
}

PRACTICE(c10252) {
    auto& reminders = player.state<msg::s10252>();
    // The list is filled when a role first asks. Afterwards it is no longer empty, so the player's
    // own choices aren't overwritten by these.
    if (reminders.pop_msg_list().empty())
        reminders.CopyFrom(*Answers::messages(R"(s10252 {
            pop_msg_list { pmsg_id: 1 is_active: 1 name: '西游答题' days: [1, 2, 3, 4, 5, 6, 7] time: '12:30' }
            pop_msg_list { pmsg_id: 2 is_active: 1 name: '帮派晚宴' days: [1, 2, 3, 4, 5, 6, 7] time: '19:00' }
            pop_msg_list { pmsg_id: 3 name: '帮派争霸' days: [2, 4, 6] time: '20:30' }
            pop_msg_list { pmsg_id: 4 vip_lev: 3 name: '冰火战场' days: [1, 7] time: '21:00' }
            pop_msg_list { pmsg_id: 1001 is_active: 1 name: '混世魔王' days: [1, 2, 3, 4, 5, 6, 7] time: '10:00、16:00' }
            pop_msg_list { pmsg_id: 1002 name: '牛魔王' days: [1, 2, 3, 4, 5, 6, 7] time: '14:00、22:00' }
            pop_msg_list { pmsg_id: 1003 vip_lev: 5 name: '九灵元圣' days: [1, 4, 7] time: '20:00' }
            begin_hour: 8 end_hour: 23
        })").at(0));
    player.send(reminders);
}

PRACTICE(c10253) {
    auto& reminders = player.state<msg::s10252>();
    reminders.set_begin_hour(request.begin_hour());
    reminders.set_begin_minus(request.begin_minus());
    reminders.set_end_hour(request.end_hour());
    reminders.set_end_minus(request.end_minus());
    reminders.set_no_distrub(request.no_distrub());
    // Switches only the reminders that stand in the list. An id without one is passed over, not
    // added.
    for (const msg::PopMsgStatus& status : request.pmsg_status_list())
        for (msg::PopMsg& reminder : *reminders.mutable_pop_msg_list())
            if (reminder.pmsg_id() == status.pmsg_id()) reminder.set_is_active(status.is_active());
    player.send("s10253 {}");
}

// Acknowledges the request and keeps nothing of it.
PRACTICE(c10207) { player.send("s10207 {}"); }
