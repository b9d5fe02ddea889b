// Raising the potentials of skills, whatever window shows it: the chosen skill and stage, the books that add to the chances,
// what can be read of it all, and the request. The window reads it anew after each call.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/config/ChapterConfig.h"

class UIer;

class SkillPotential {
public:
    static constexpr int kStages = 3;
    static std::vector<int> skills();  // learned ones that can be raised

    void chooseSkill(int bid) { skill_ = bid, chooseStage(1); }
    void chooseStage(int index);  // or the same again, after changes
    int skill() const { return skill_; }
    int stage() const { return stage_; }

    struct Stage {
        std::string name;
        int lev = 0, topLev = 0;
        bool isDue = false;  // can be raised now
        std::string lock;  // what it waits for; empty: it is open
    };
    Stage stageOf(int index) const;

    // --- Of the chosen stage
    std::string title() const, desc() const, nextDesc() const;
    int roleLev() const;  // that it needs
    struct Price {
        int code = 0;
        int64_t num = 0, held = 0;
    };
    Price price() const;
    const std::vector<PotentialLevel::Book>& books() const;  // that can be used
    int successRate() const;  // per cent

    // --- Books
    struct Chosen {
        int itemBid, num, rate;
        int64_t held;
    };
    const std::optional<Chosen>& book() const { return book_; }
    void useBook(size_t index);  // of `books`; none where too few are held
    void openBookList(UIer& window, std::function<void()> chosen);  // for the window that holds this
    void clearBook() { book_.reset(), recommends_ = false; }
    bool recommends() const { return recommends_; }  // takes the best book by itself
    void setRecommends(bool on);

    void upgrade();  // asks before what the player may regret

private:
    const PotentialStage* row() const { return ChapterConfig::getPotentialStage(skill_, stage_); }
    const PotentialLevel& level() const;  // what the next one takes; at the top nothing
    std::optional<size_t> bestBook() const;
    void send() const;

    int skill_ = 0, stage_ = 1;
    std::optional<Chosen> book_;
    bool recommends_ = false;
};
