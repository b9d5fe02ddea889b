// The kinds of monsters, NPCs and elements that the server places on the maps, and what monsters say.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Value.h"

struct MonsterRow {
    MonsterRow() = default;
    explicit MonsterRow(const Value& row);
    int bid = 0, type = 0;
    std::string name;
    int resId = 0, secResId = 0, lev = 0, zoom = 100, halfResid = 0;
    std::string icon, fightSound;
    struct Attr {
        int code;
        int64_t value;
    };
    std::vector<Attr> attr;
};

struct NpcRow {
    NpcRow() = default;
    explicit NpcRow(const Value& row);
    int bid = 0, npcType = 0, resId = 0;
    std::string name, title, talk;
    bool isFun = false, isShow = true;  // has functions instead of quests; stands on the map window
    struct Button {
        int type, ext;
    };
    std::vector<Button> buttons;
};

struct ElemRow {
    ElemRow() = default;
    explicit ElemRow(const Value& row);
    int bid = 0, type = 0;  // GameConfig::ElemType
    std::string name;
    int resId = 0;  // a frame set, or the number of a particle file
    int mapBid = 0;  // where a portal leads
    std::string collectTip;
    int time = 0;  // of collecting, in milliseconds
    bool notClick = false, notAutoCollect = false, clear = false, isEffectRes = false;
    bool isShowName = false, isShow = false, isShadow = false;  // isShadow: it has none
    int zoom = 0, mapLayer = 0, showEffect = 0, hideEffect = 0, collectEffect = 0, showInterval = 0, anger = 0;
    std::vector<int> careerResId;  // the look for an own role of career 1, 2
    int elemBid = 0;  // of a jump point: the next one of its chain
    struct Jump {
        int action = 0;
        double seconds = 0;
        float height = 0;
    } jumpAttr;  // the jump there
    std::vector<int> triggerElem;  // whose looks play during that jump
};

struct MonsterTalk {
    MonsterTalk() = default;
    explicit MonsterTalk(const Value& row);
    bool isVoice = false;
    int type = 0;  // 0 a bubble, 1 the boss talk window
    std::string text, voiceRes;
};

// Unknown ids give nothing.
class ObjectsConfig {
public:
    template <class Row> static const Row* getConfigByBid(int bid);  // <MonsterRow>, <NpcRow>, <ElemRow>
    static const MonsterTalk* getMonsterTalkMsg(int talkId);
    static bool setJump(int elemBid, const ElemRow::Jump& jump);  // for developers; false for what is no start of a jump
};
