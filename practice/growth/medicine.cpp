// The attribute medicines of mounts, wings, pets and the dan soul.
#include <algorithm>

#include "core/config/MountConfig.h"
#include "medicine.pb.h"
#include "practice/RoleRecord.h"
#include "practice/growth/Medicines.h"
#include "ride.pb.h"

namespace {

// Keeps a register of medicine types, counts how often a role used each medicine, and turns those
// counts into attributes. Other files add their types through Medicines::define while the program
// starts, so the map is a static inside a function and exists whichever file comes first. c10581
// checks the unlock condition and the limit, takes the cost, raises the count and updates the
// role; give then adds the attributes for the source being calculated.
std::map<int, Medicines::Kind>& kinds() {
    static std::map<int, Medicines::Kind> all;
    return all;
}

// The first question about a type adds an entry with its type set, so there is always one to send
// or to count in.
msg::s10580& usesOf(Practice::Player& player, int type) {
    auto& all = *player.state<msg::KeptMedicines>().mutable_kinds();
    const auto found = std::ranges::find(all, type, &msg::s10580::type);
    if (found != all.end()) return *found;
    msg::s10580& added = *all.Add();
    added.set_type(type);
    return added;
}

// A condition starts with its sort: 1 holds for everybody, 2 asks the kind's own isMet with the
// second value, and anything else does not hold.
bool holds(Practice::Player& player, const Medicines::Kind& kind, const Value& condition) {
    return condition.at(0).toInt() == 1 || (condition.at(0).toInt() == 2 && kind.isMet(player, condition.at(1).toInt()));
}

// The variable exists only so that define runs at start. For this type a condition's value is a
// mount stage.
[[maybe_unused]] const bool mounts = Medicines::define(1,
    {RoleRecord::Mounts, &MountConfig::getMonsterSoulData,
        [](Practice::Player& player, int stage) { return player.state<msg::s12601>().stage() >= stage; }});

// Several types may share a source, so the loop does not stop at the first match. Uses whose id is
// no longer in the table add nothing.
void give(RoleRecord::Source source, Practice::Player& player, Attrs& attrs) {
    for (const auto& [type, kind] : kinds()) {
        if (kind.source != source) continue;
        const Value rows = kind.entries();
        for (const msg::MedicineUse& use : usesOf(player, type).list())
            for (const Value& row : rows.items())
                if (row["id"].toInt() == use.id()) attrs.add(row["attr"], use.use_times());
    }
}

}  // namespace

// The first registration of a type stays; a second one changes nothing and returns false.
bool Medicines::define(int type, Kind kind) { return kinds().emplace(type, std::move(kind)).second; }

GIVES_ATTRS(Mounts) { give(RoleRecord::Mounts, player, attrs); }
GIVES_ATTRS(Wings) { give(RoleRecord::Wings, player, attrs); }
GIVES_ATTRS(Pets) { give(RoleRecord::Pets, player, attrs); }
GIVES_ATTRS(DanSoul) { give(RoleRecord::DanSoul, player, attrs); }

PRACTICE(c10580) {
    // A copy, so that is_open_ui goes back to the client without being kept.
    msg::s10580 answer = usesOf(player, request.type());
    answer.set_is_open_ui(request.is_open_ui());
    player.send(answer);
}

PRACTICE(c10581) {
    msg::s10581 answer;
    answer.set_type(request.type());
    answer.set_id(request.id());
    const auto kind = kinds().find(request.type());
    const Value rows = kind == kinds().end() ? Value() : kind->second.entries();
    const auto row = std::ranges::find_if(rows.items(), [&](const Value& one) { return one["id"].toInt() == request.id(); });
    // The row must be tested first: for an unregistered type kind is the end iterator and must not
    // be dereferenced.
    if (row == rows.items().end() || !holds(player, kind->second, (*row)["unlockCond"])) return player.refuse("尚未解锁", answer);

    int most = 0;
    // The last condition that holds sets the limit, so the table has to list them from low to
    // high. With a limit of 5 for everybody and then 10 from stage 3, a stage 2 mount allows 5 and
    // a stage 4 mount 10.
    for (const Value& condition : (*row)["maxLev"].items())
        if (holds(player, kind->second, condition)) most = condition.at(2).toInt();
    auto& uses = *usesOf(player, request.type()).mutable_list();
    auto use = std::ranges::find(uses, request.id(), &msg::MedicineUse::id);
    if (use != uses.end() && use->use_times() >= most) return player.refuse("已达使用上限", answer);
    const Value& cost = (*row)["costItems"].at(0);
    if (!RoleRecord::of(player).takeItem(cost.at(0).toInt(), cost.at(1).toInt())) return player.refuse("材料不足", answer);
    if (use == uses.end()) {
        uses.Add()->set_id(request.id());
        // Add may move the list's storage, so the iterator is taken anew.
        use = uses.end() - 1;
    }
    use->set_use_times(use->use_times() + 1);
    RoleRecord::of(player).update();
    player.grant("", answer);
}
