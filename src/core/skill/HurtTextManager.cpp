/*
 * Shows the outcome of a hit as short texts that fly off the target. showHurtText turns the
 * changes into entries with font, scale and letters, and schedules each by its delay. When its
 * time comes, show takes a label from the pool, places it at the target and lets start animate it.
 * takeBack runs while labels are alive and returns the finished ones to the pool, so labels must
 * be reset before each use.
 */
#include "core/skill/HurtTextManager.h"

#include <algorithm>
#include <map>

#include "core/Controller.h"
#include "core/figure/BaseObject.h"
#include "core/scene/map/GameMap.h"
#include "core/skill/SkillHandler.h"
#include "engine/base/Clock.h"
#include "engine/node/Action.h"

namespace {

constexpr int kSize = 38, kPetUser = 3;
constexpr double kArcanaDelay = 0.1;
constexpr float kDecorated = 1.2f;

struct Look {
    const char* file;
    float scale;
};
constexpr Look kFonts[] = {{"font/fight_attack.fnt", 0.9f}, {"font/FightWordGreen.fnt", 1}, {"font/fight_attacked.fnt", 0.7f},
    {"font/fight_pet.fnt", 1}, {"font/fight_dot.fnt", 0.8f}, {"font/fight_arcana.fnt", 1}};
// A font number outside the table falls back to the first file, at scale 1 instead of 0.9.
Look lookOf(int font) { return font >= 0 && font < static_cast<int>(std::size(kFonts)) ? kFonts[font] : Look{kFonts[0].file, 1}; }

// Letters that stand for words in the fonts; these adorn a loss of HP.
const char* decoration(int code) {
    return code == SkillChange::Critical ? "A" : code == SkillChange::Lucky ? "F" : code == SkillChange::Block ? "C" : nullptr;
}

float factor(int most) { return static_cast<float>(Random::between(80, most)); }

// Away from the attacker, a little to the side. Without one: nowhere.
Vec2 wayFrom(const BaseObject* attacker, Vec2 target) {
    if (!attacker) return {};
    const Vec2 way = target - attacker->getHurtTextPos() +
        Vec2{static_cast<float>(Random::between(-30, 30)), static_cast<float>(Random::between(-30, 30))};
    const float length = way.length();
    // Exactly on the attacker there is no direction, so the text goes straight up. It must not be
    // {}, which start reads as having no way at all.
    return length > 0 ? way * (1 / length) : Vec2{0, 1};
}

// Gives the seconds that the label lives.
double start(Label& label, Vec2 way, int font, float scale) {
    // A label from the pool still has the scale and opacity of its last flight.
    label.setScale(scale);
    label.setOpacity(255);
    // Without a way the text rises in place, fading in and out within the second.
    if (way == Vec2{}) {
        label.setOpacity(0);
        label.run(Act::moveBy(1, {0, 120}));
        label.run(Act::sequence(Act::fadeIn(0.5), Act::fadeOut(0.5)));
        return 1;
    }
    if (font == HurtTextManager::Dot) {
        label.run(Act::jumpBy(0.4, {way.x * factor(100), way.y * factor(100)}, 50));
        label.run(Act::fadeOut(0.4));
        return 0.4;
    }
    label.run(Act::ease(Act::moveBy(1.2, {way.x * factor(120), way.y * factor(120)}), Ease::Out, 3));
    label.run(Act::moveBy(0.2, {0, 80}));
    label.run(Act::sequence(Act::scaleTo(0.1, 1.25f * scale), Act::scaleTo(0.1, 0.8f * scale), Act::fadeOut(1.2)));
    // The longest of the three, 0.1 + 0.1 + 1.2. A smaller number would let takeBack cut the
    // fading short.
    return 1.4;
}

}  // namespace

void HurtTextManager::showHurtText(const HurtText& text) {
    const bool byPet = text.attacker && text.attacker->getType() == GameConfig::ObjectType::PET;
    const std::string petWord = text.userType == kPetUser ? "D" : "";
    std::map<int, std::vector<Entry>> entries;  // by code: of several changes with one code the last one shows
    const char* adorned = nullptr;
    // Lives across the loop: a change that picks no font takes over that of the change before it.
    int font = Attack;
    for (const KeyVal& change : text.playChange) {
        if (change.key == SkillChange::Evade || change.key == SkillChange::Immune) font = Attack;
        else if (change.key == SkillChange::GainHp) font = Green;
        else if (byPet) font = Pet;
        else if (change.key == SkillChange::Arcana) font = Arcana;
        // Later lines win: a font given by the caller beats the choice by code, and a hit on the
        // own role beats both.
        if (text.fontType) font = *text.fontType;
        if (text.isRole) font = Attacked;

        auto& shown = entries[change.key] = {};
        const float scale = lookOf(font).scale;
        const auto hits = static_cast<int64_t>(std::max<size_t>(text.delayList.size(), 1));
        switch (change.key) {
            case SkillChange::LoseHp:
                // The loss is split evenly over the hits and rounded up: 100 in 3 hits shows (100
                // + 2) / 3 = 34 three times.
                shown.assign(static_cast<size_t>(hits), {petWord, std::to_string((change.val + hits - 1) / hits), font, scale});
                break;
            case SkillChange::LoseMp: shown.push_back({petWord, std::to_string(change.val), font, scale}); break;
            case SkillChange::Evade: shown.push_back({"B", "", font, scale}); break;
            case SkillChange::Arcana: shown.push_back({"D", std::to_string(change.val), font, scale}); break;
            default:
                // Such a code shows no text itself; with several of them the last one adorns.
                if (decoration(change.key)) adorned = decoration(change.key);
        }
    }
    // After the loop, since the adorning code may come before or after the loss. Its letter
    // replaces that of a pet.
    if (adorned)
        for (Entry& entry : entries[SkillChange::LoseHp]) entry.glyph = adorned, entry.scale = kDecorated;

    for (const auto& [code, shown] : entries)
        for (size_t i = 0; i < shown.size(); ++i) {
            // Entries beyond the delay list appear at once. A code with a single text uses the
            // first delay.
            const double delay = (i < text.delayList.size() ? text.delayList[i] : 0) + (code == SkillChange::Arcana ? kArcanaDelay : 0);
            // Text and entry are copied, as the caller's are gone when a delayed call runs.
            after(delay, [this, text, entry = shown[i]] { show(text, entry); });
        }
}

void HurtTextManager::show(const HurtText& text, const Entry& entry) {
    GameMap* map = GetMap();
    // The target may have vanished during the delay, and without a parent of its own the text
    // needs the map.
    if (!text.target || (!text.parent && !map)) return;
    auto made = take();
    Label& label = *made;
    TextStyle style = label.style();
    style.font = lookOf(entry.font).file;
    label.setStyle(style);
    // On the own role numbers get a minus before the letter, as in -A120; a bare word such as that
    // for evading gets none.
    label.setText((!entry.value.empty() && entry.font == Attacked ? "-" : "") + entry.glyph + entry.value);
    const Vec2 at = text.target->getHurtTextPos();
    label.setPosition(at);
    if (Node* parent = text.parent.get()) parent->add(std::move(made));
    else map->addHurtText(std::move(made));
    // The parent owns the label now, but the reference still holds. Texts in the Attacked font get
    // no way and so rise in place.
    live_.push_back(
        {&label, Clock::now() + start(label, entry.font == Attacked ? Vec2{} : wayFrom(text.attacker.get(), at), entry.font, entry.scale)});
    if (!watch_) watch_ = every(0, [this](double) { takeBack(); });
}

std::unique_ptr<Label> HurtTextManager::take() {
    if (!pool_.empty()) {
        auto label = std::move(pool_.back());
        pool_.pop_back();
        return label;
    }
    auto label = std::make_unique<Label>("", kSize);
    label->setAnchor(0.5f, -0.5f);  // the text stands above its place
    return label;
}

void HurtTextManager::takeBack() {
    std::erase_if(live_, [this](const Live& live) {
        // A label that went away with its parent is just forgotten; only one that still exists can
        // go back to the pool.
        if (live.label && Clock::now() < live.ends) return false;
        if (live.label) {
            // Otherwise the remains of the old flight would run on in the label's next use.
            live.label->stopActions();
            pool_.emplace_back(static_cast<Label*>(live.label->detach().release()));
        }
        return true;
    });
    if (live_.empty()) TimerTool::remove(watch_);
}

void HurtTextManager::clear() {
    // Labels in flight are destroyed, not pooled. The watch stops by itself at its next turn, when
    // it finds live_ empty.
    for (const Live& live : live_)
        if (live.label) live.label->removeFromParent();
    live_.clear();
    pool_.clear();
}

CONTROLLER(HurtTextManager)
