// The numbers that fly from figures in fights, in the six fonts of their kinds.
//
//     HurtTextManager::getInstance().showHurtText({.playChange = {{SkillChange::LoseHp, 250}}, .target = &monster, .attacker = &role});
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/scene/SceneVo.h"
#include "core/system/Session.h"
#include "engine/ui/Label.h"

class BaseObject;

struct HurtText {
    std::vector<KeyVal> playChange;  // what the server tells, by codes of SkillChange
    Weak<BaseObject> target, attacker = {};
    bool isRole = false;  // the own role is hurt
    std::optional<int> fontType = {};  // for all of it, see HurtTextManager::Font
    int userType = 0;  // the server's kind of the attacker: 3 is a pet
    std::vector<double> delayList = {0};  // of the hits, in seconds; a loss of HP is shared among them
    Weak<Node> parent = {};  // nothing: the map
};

class HurtTextManager final : public Ctrl<HurtTextManager> {
public:
    enum Font { Attack, Green, Attacked, Pet, Dot, Arcana };
    void showHurtText(const HurtText& text);
    void clear();  // the map goes

private:
    struct Entry {
        std::string glyph, value;
        int font;
        float scale;
    };
    void show(const HurtText& text, const Entry& entry);
    std::unique_ptr<Label> take();
    void takeBack();

    struct Live {
        Weak<Label> label;
        double ends;
    };
    std::vector<Live> live_;
    std::vector<std::unique_ptr<Label>> pool_;
    Timer watch_;
};
