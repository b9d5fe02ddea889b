// The icons of the main screen and their groups, the texts of the message dialog, the quick tips, the small
// icons, the PK modes and the item tips: what the table "ui" holds beside the frames of the tabbed windows.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Value.h"

class MainUIConfig {
public:
    // What keeps an entry of an icon group alive: nothing, or an activity of one of three kinds.
    struct ActType {
        static constexpr int None = 0, Open = 1, Normal = 2, Merge = 3;
    };
    struct ItemTipsType {
        static constexpr int Normal = 1, Equip = 2, ItemGain = 3, RuneGain = 4, Buy = 5, EquipEx = 6, Skill = 7, Fashion = 8,
                             FactionBox = 9, FactionBoxEx = 10, BuyWing = 11, BuySpec = 12, Wing = 13, ruenBox = 14, MarketBuyEquip = 15,
                             GodAnimalEquip = 16, HeartLock = 17, Decoration = 18;
    };
    struct ItemTipsBtnCond {
        static constexpr int Bind = 1, NumLimit = 2, Equiped = 3, Strenthen = 4, ActivateFasion = 5, OwnItem = 6, Expired = 7,
                             EquipedFashion = 8, FairyEquiped = 9, WingLevUp = 10, WingStarUp = 11, haveFaction = 12, isCareer = 13,
                             animalEquiped = 14, petAct = 15, isOperated = 16, isPink = 17, decorationEquiped = 18,
                             decorationStrenthen = 19, decorationStage = 20, composeKind = 21, canSell = 22, canTrade = 23, fairyOver = 24;
    };
    struct ItemTipsBtnFunc {
        static constexpr int Sale = 1, Wear = 2, TakeOff = 3, WearFashion = 4, TakeOffFashion = 5, ActivateFashion = 6, UseItem = 7,
                             Split = 8, Put = 9, Buy = 10, Storage = 11, GuildExchange = 12, GuildDonate = 13, OpenUI = 14,
                             FairyRenewal = 15, FairyTakeOff = 16, useWingStar = 17, Bag = 19, equipDrawToBag = 20, MarketBuy = 21,
                             MarketSell = 22, itemDrawToBag = 23, SaleAnimal = 24, WearAnimal = 25, TakeOffAnimal = 26, Dismantle = 27,
                             WearDecoration = 28, TakeDecoration = 29, resolveDecoration = 30;
    };

    // Icon rows by area (0 the upper panel, 1 the lower one) and line. While the app store reviews the client
    // the icons that lead to payment are left out, here and in getIconInfoByName.
    static const Value& getAllIcons();
    static const Value& getIconInfoByName(std::string_view button);
    static const std::string& getIconNameByListName(std::string_view entryButton);  // the icon whose group holds the entry
    static const std::vector<Value>& getEntriesOf(int uiId);  // of all groups, that lead to that window
    static const Value& getGroupById(int groupId);
    static bool isRunning(const Value& entry);  // of a group
    static std::vector<Value> getGroupOpenList(int groupId);  // entries that are unlocked and running
    static const std::map<int, std::vector<int>>& getGroupActivity(int actType);  // group id to activity ids

    static const Value& getNoticeById(int msgId);
    static const Value& getPopupById(int uiId);  // frame and tabs of a tabbed window
    static const Value& getPkModeList();
    static const Value& getPkModeById(int mode);
    static const Value& getItemTip(int itemType, int uiId);
    static const Value& getItemTipButton(int buttonsId);
    static const Value& getQuickTips(int kind);
    static const Value& getQuickTipLink(int kind, int actType, int actId);
    static const Value& getSmallIcon(int iconId);
    static const Value& getAttrTips(std::string_view atom);
};
