// Combat power: what attributes are worth, and how a change is shown.
#include "core/role/Services.h"
#include "core/system/SoundController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Value.h"

namespace {

// Turns a set of attributes into one number and shows how the role's power changes. Plain
// attributes have fixed weights, while rates are weighted by the role's own attack and health.
// Changes go through powerChangeStart, which shows them or, while they are held, collects them;
// freePower then sends the collected change through it once more.
constexpr double kLeastFactor = 200;
constexpr double kSoundPause = 2;

constexpr std::pair<std::string_view, double> kWeights[] = {
    {"hp_max", .5},
    {"atk_total", 10},
    {"def", 10},
    {"hitrate", 8},
    {"evasion", 8},
    {"cri_dmg", 2},
    {"mag_ap", 2},
    {"bounce", 40},
    {"pet_dmg", 10},
    {"arcana_atk", 10},
    {"arcana_def", 10},
    {"penetrate", 10},
    {"pene_resist", 200},
    {"atk_reg", 10},
    {"stun", 200},
    {"immunity", 10},
    {"stun_resist", 200},
    {"injure_dmg", 10},
    {"luck_dmg", 2},
};

}  // namespace

int64_t RoleController::getPowerByArgs(const Attributes& args) const {
    const auto value = [&](std::string_view atom) {
        const auto found = args.find(atom);
        return found == args.end() ? 0 : found->second;
    };
    // Rates are worth more to who has more to multiply.
    const auto attack = static_cast<double>(roleInfoVo.base_atk_min + roleInfoVo.base_atk_max),
               health = static_cast<double>(roleInfoVo.base_hp_max);
    // With a minimum and maximum attack of 100000 together, a point of rate is worth 500. Below
    // 40000 the floor of 200 applies.
    const double perAttack = std::max(kLeastFactor, attack * 5 / 1000), perHealth = std::max(kLeastFactor, health * 5 / 10000);
    const double perBlock = std::max(kLeastFactor, health * 3 / 10000);

    double power = 0;
    for (const auto& [atom, weight] : kWeights) power += value(atom) * weight;
    // Only speed above 1000 counts: 1200 adds 6000, while 900 adds nothing and takes nothing away.
    power += std::max(0., value("atk_speed") - 1000) * 30;
    power += (value("critrate") + value("hurt") + value("luckrate")) * perAttack;
    power += (value("cri_defense") + value("be_hurt")) * perHealth;
    power += value("block") * perBlock;
    // This one has no floor: at an attack of 10000 a point is worth 50.
    power += value("atk_total_per") * attack * 5 / 1000;
    return Value(std::floor(power)).toInt64();
}

void RoleController::powerChangeStart(int64_t oldPower, int64_t newPower) {
    if (power_.held) {
        // The first old value and the last new one are kept, so 100 to 150, 150 to 130 and 130 to
        // 180 show as one rise from 100 to 180.
        if (!power_.from) power_.from = oldPower;
        power_.to = newPower;
        return;
    }
    power_.from.reset();
    if (!isShowPowerUp) return;
    auto* display = RoleDisplay::get();
    // A fall, or no change, sets the number without animation or sound.
    if (newPower <= oldPower) {
        if (display) display->setPower(newPower);
        return;
    }
    if (display) display->showPowerRise(newPower - oldPower, oldPower);
    // The timer only marks the pause: rises within 2 seconds of the last sound are shown silently.
    if (powerSound_) return;
    SoundController::getInstance().playEffect("role_power_change");
    powerSound_ = after(kSoundPause, [] {});
}

void RoleController::freePower() {
    // Must come first, or powerChangeStart would collect the change again instead of showing it.
    power_.held = false;
    if (const auto from = std::exchange(power_.from, {})) powerChangeStart(*from, power_.to);
}
