// The events that features announce on the event bus. The first 75 keep their places and the last one
// stays last; a new event goes anywhere in between. The second word is the type of the data that comes
// with the event. Where it says void, there is none, or what the feature sends all the same. Nearly every file
// is built anew after a change here, so a feature leaves the list as it is:
//
//     EventManager::dispatch(EVENT_DUNG_CD, d);                          // say, a msg::s11105
//     on(EVENT_DUNG_CD, [this](const msg::s11105& d) { ... });           // that very type; or nothing: [this] { ... }
#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Gives the events their numbers and the types of their data. `EVENT_LIST` is expanded twice:
// first into the enumerators of `EventId`, which count from 1, then into constants of the same
// names, each an `Event<Data>` around its number. `Data` occurs in the type alone and nothing of
// it is stored, so `Event<void>` is valid, and so is an `Event` of a type that is merely declared.
// That is why this header gets by with few includes, while code that reads or makes such data
// needs the full definition.
template <class Data> struct Event { int id; };

// Comes with EVENT_LOGIN_NETWORK. As an argument of `Event` the type may stay incomplete, so its
// header isn't pulled into the many files that include this one. A handler that reads the data has
// to include that header itself, or the compiler stops at the first member it uses.
struct LoginNetwork;  // ctrl/start/LoginController.h
// Comes with EVENT_UPDATOR_PROGRESS, number 2. Its neighbours differ: EVENT_UPDATOR_REWARD brings
// a plain int, and the stop and the two completions say void, so handlers of those need no header
// for their data.
struct UpdatorProgress;  // core/patch/Updator.h
// Comes with EVENT_CHAT_BASEWINDOW; the other events that begin with EVENT_CHAT_ say void. The
// definition has to stay in the global namespace: if it moved into another, this line would
// declare a second, unrelated type, and the event would go on meaning that one.
struct ChatLine;  // core/pop/BaseWindow.h
// Comes with EVENT_UI_CALLBACK. A new name has to be entered here, in the list and at the
// definition together. If this line kept the old name, the header would still compile, but a
// handler that reads a member would meet a type that is never defined.
struct TabWish;
// Comes with EVENT_MAINUI_EFFECT_MANAGE, number 66 and so one of those that keep their places. The
// data of such an event may still get another type: the number follows from the position of the
// line, not from its second word. Senders and handlers have to change along with it.
struct MainUIEffect;  // core/pop/MainUI.h
// Comes with EVENT_MAINUI_RED_TIPS, which stands apart from the other EVENT_MAINUI_ events: those
// are numbers 62 to 67, this one is in the alphabetical part. Its number therefore grows by one
// whenever a new event is entered before it.
struct MainUIRedTips;
// Comes with EVENT_ROLE_BASE_CHANGE, number 11, while EVENT_ROLE_INFO_CHANGE right after it says
// void. `Event<RoleBaseChange>` and `Event<void>` are unrelated types, though both hold just an
// int, so a template that takes the constant can tell from its type what data belongs to it.
struct RoleBaseChange;  // ctrl/role/RoleController.h
// Travels as a `std::vector<RoleAttrRise>` with EVENT_ROLE_INFO_CHANGE_EFFECT, so that one event
// can tell of several. Naming that vector in the list works without the definition; making,
// copying or walking one needs it. The type doesn't rule out an empty vector, so look before
// taking its first element.
struct RoleAttrRise;
// Travels in a vector as well, with EVENT_ROLE_MODEL_UPDATE. The data type is the vector as a
// whole: a handler takes `const std::vector<Appearance>&`, not a single `Appearance`, because its
// parameter has to be the very type in the list.
struct Appearance;  // core/scene/SceneVo.h; EVENT_ROLE_MODEL_UPDATE brings what has changed
// Comes with EVENT_ROLE_MOVE, number 22. On a path with corners the cell is the next corner and
// not yet the goal. EVENT_ROLE_MOVE_END, number 23, says void, so a handler that needs the place
// at the end has to keep the cell from the move before or ask elsewhere.
struct Cell;  // core/scene/map/MapPoint.h; EVENT_ROLE_MOVE brings the end of the straight run that begins
// Defined in full here, unlike the types above, so a handler of EVENT_SCENE_MODE_CHANGE needs no
// further header for it. Going between two maps of mode 2 brings 2 in both fields; a handler that
// should act only when the mode really changes has to compare them first.
struct SceneModeChange {  // also between maps of one mode, after the new map stands
    // Neither has a default value. `SceneModeChange{2}` sets `lastMode` to 0, not to the -1 that
    // stands for none, and a local `SceneModeChange change;` leaves both indeterminate. Give both,
    // in this order: two ints that are swapped by mistake still compile.
    int mode, lastMode;  // GameConfig::SceneMode; -1: none before
};
// Comes with EVENT_DUNG_BOSS_HP_UPDATE, one event for both directions. `{true, 0}` hides the bar
// whichever monster it shows; `{true, 7}` is meant for the bar of monster 7 only, so a late
// message about a former boss needn't take away the bar of the next.
struct BossHpBar {  // the dungeon boss's on the main screen
    // The flag says hide, so an empty `BossHpBar{}` holds false and doesn't ask for the bar to go.
    // Whoever wants it gone has to write true.
    bool isHide;
    // Keep all 64 bits on the way. Cut to 32, the id 4294967303 would become 7 and mean another
    // monster, and 4294967296 would become 0, which stands for whichever is shown.
    int64_t id;  // the monster's; 0: whichever it shows
};
namespace msg {
// Comes with EVENT_ROLE_OFFLINE_LEFTTIME, number 29. It has to be declared inside `msg`, as the
// same name outside would be another type. Protobuf generates its messages as classes, hence
// `class` here: with `struct` the key would differ from the definition, which some compilers warn
// about.
class s10246;
// Comes with EVENT_ROLE_FASHION_UPDATE, number 34. EVENT_BAG_FASHION_UPDATE, number 36, brings a
// bool instead, and EVENT_ROLE_FASHION_ACT between them says void. The names are close but the
// types are not, so a handler can't be moved from one to another without changing its parameter.
class s11341;
// Comes with EVENT_GODWEAPON_INFO, number 75 and so the last of the events with fixed places at
// the front. To let another event bring a message, declare its class here and write it with
// `msg::` in the list; the generated header is then needed only where the message is made or read.
class s11354;
}
// A message that its controller has taken in, for windows that show it: `dynamic_cast<const msg::s12802*>(&message)`.
namespace google::protobuf {
// Declared in protobuf's own namespace, so that the alias below can name the base class without
// its headers. The list doesn't say which message EVENT_NETWORK_TITLE or EVENT_NPC_BUFF brings.
// The cast to a certain one gives null for any other, so test the result before using it; the cast
// also needs the full definition of both classes.
class Message;
}
using ServerMessage = google::protobuf::Message;

// `EVENT` is a parameter here: whoever expands the list passes a macro, which gets the name and
// data type of each line. From EVENT_ACT_PARY_DRAW_EXCHANGE, number 76, to the last line but one
// the names go by character code. `_` follows the capitals there, so EVENT_WORLDSERVER_INFO
// precedes EVENT_WORLD_BOSS_LIST, and EVNET_ comes after EVENT_. A line in the middle needs its
// backslash as the very last character, or the macro ends there. A type with a comma, such as
// `std::map<int, int>`, would count as two arguments: give it an alias first.
#define EVENT_LIST(EVENT)                                           \
    EVENT(EVENT_UPDATOR_REWARD, int)                                \
    EVENT(EVENT_UPDATOR_PROGRESS, UpdatorProgress)                  \
    EVENT(EVENT_UPDATOR_STOP, void)                                 \
    EVENT(EVENT_UPDATOR_COMPLETE, void)                             \
    EVENT(EVENT_UPDATOR_PACKAGE_COMPLETE, void)                     \
    EVENT(EVENT_CORE_FOREGROUND, void)                              \
    EVENT(EVENT_NETWORK_CLOSE, void)                                \
    EVENT(EVENT_HEART_BEAT_TIME, int)                               \
    EVENT(EVENT_LOGIN_NETWORK, LoginNetwork)                        \
    EVENT(EVENT_OPEN_SDK_LOGIN, void)                               \
    EVENT(EVENT_ROLE_BASE_CHANGE, RoleBaseChange)                   \
    EVENT(EVENT_ROLE_INFO_CHANGE, void)                             \
    EVENT(EVENT_ROLE_INFO_CHANGE_EFFECT, std::vector<RoleAttrRise>) \
    EVENT(EVENT_ROLE_ASSETS_CHANGE, void)                           \
    EVENT(EVENT_ROLE_ASSETS_CHANGE_DELAY, void)                     \
    EVENT(EVENT_ROLE_INIT, void)                                    \
    EVENT(EVENT_ROLE_SCENE_CHANGE, void)                            \
    EVENT(EVENT_ROLE_PK_STATE_CHANGE, void)                         \
    EVENT(EVENT_ROLE_FIGHT_STATE_CHANGE, bool)                      \
    EVENT(EVENT_ROLE_SELECT_TARGET, void)                           \
    EVENT(EVENT_ROLE_SELECT_TARGET_RETURN, int)                     \
    EVENT(EVENT_ROLE_MOVE, Cell)                                    \
    EVENT(EVENT_ROLE_MOVE_END, void)                                \
    EVENT(EVENT_ROLE_HURT, void)                                    \
    EVENT(EVENT_ROLE_BUFF_CHANGE, void)                             \
    EVENT(EVENT_ROLE_EXPERIENCE_UP, void)                           \
    EVENT(EVENT_ROLE_ADDPOINT_INFO, void)                           \
    EVENT(EVENT_ROLE_TRANSFORM, int)                                \
    EVENT(EVENT_ROLE_OFFLINE_LEFTTIME, msg::s10246)                 \
    EVENT(EVENT_ROLE_TOUXIAN_CHANGE, int)                           \
    EVENT(EVENT_ROLE_PRISON_TIME, void)                             \
    EVENT(EVENT_ROLE_REVIVE, void)                                  \
    EVENT(EVENT_ROLE_MODEL_UPDATE, std::vector<Appearance>)         \
    EVENT(EVENT_ROLE_FASHION_UPDATE, msg::s11341)                   \
    EVENT(EVENT_ROLE_FASHION_ACT, void)                             \
    EVENT(EVENT_BAG_FASHION_UPDATE, bool)                           \
    EVENT(EVENT_FUNCTION_OPEN_INIT, void)                           \
    EVENT(EVENT_BAG_NETWORK_UPDATE, void)                           \
    EVENT(EVENT_ROLE_BAG_INIT, void)                                \
    EVENT(EVENT_ROLE_BAG_CHANGE, void)                              \
    EVENT(EVENT_ROLE_BAG_CHANGE_DELAY, void)                        \
    EVENT(EVENT_ROLE_BAG_OPENSELL, void)                            \
    EVENT(EVENT_ROLE_BAG_OPENSTORAGE, void)                         \
    EVENT(EVENT_ROLE_BAG_BACKBAG, void)                             \
    EVENT(EVENT_ROLE_BAG_SELECTSELL, void)                          \
    EVENT(EVENT_ROLE_BAG_CANCELSELL, void)                          \
    EVENT(EVENT_ROLE_BAG_HIGH_QUALITY_GET, void)                    \
    EVENT(EVENT_ROLE_VIP_CHANGE, int)                               \
    EVENT(EVENT_ROLE_VIP_TIME_ADD, void)                            \
    EVENT(EVENT_ROLE_VIP_OPEN, void)                                \
    EVENT(EVENT_ROLE_LEVEL_UP, int)                                 \
    EVENT(EVENT_ROLE_CAREER_UP, void)                               \
    EVENT(EVENT_ROLE_FACTION_CHANGE, int64_t)                       \
    EVENT(EVENT_STRENGTHEN_UPDATE, void)                            \
    EVENT(EVENT_SET_AUTO_STRENGTHEN, void)                          \
    EVENT(EVENT_TARGET_INFO_CHANGE, int)                            \
    EVENT(EVENT_SCENE_MODE_CHANGE, SceneModeChange)                 \
    EVENT(EVENT_SELECT_TARGET_HURT, void)                           \
    EVENT(EVENT_MONSTER_INTO, void)                                 \
    EVENT(EVENT_SCENE_LOAD_COMPLETE, void)                          \
    EVENT(EVENT_LOADING_UI_END, void)                               \
    EVENT(EVENT_MAINUI_CHANGE_MODE, void)                           \
    EVENT(EVENT_MAINUI_SMALLICON_UPDATE, void)                      \
    EVENT(EVENT_MAINUI_DUNGTIMER_STATE, void)                       \
    EVENT(EVENT_MAINUI_FINDWAY_STATE, void)                         \
    EVENT(EVENT_MAINUI_EFFECT_MANAGE, MainUIEffect)                 \
    EVENT(EVENT_MAINUI_TARHEAD_SHOW, bool)                          \
    EVENT(EVENT_CHAPTER_INFO_INIT, void)                            \
    EVENT(EVENT_CHAPTER_INFO_UPDATE, void)                          \
    EVENT(EVENT_CHAPTER_POTENTIAL_INIT, void)                       \
    EVENT(EVENT_CHAPTER_POTENTIAL_UPGRADE, void)                    \
    EVENT(EVENT_CHAPTER_POTENTIAL_RED, void)                        \
    EVENT(EVENT_CHAPTER_NEW_OPEN, void)                             \
    EVENT(EVENT_HANGUP_STATE_UPDATE, void)                          \
    EVENT(EVENT_GODWEAPON_INFO, msg::s11354)                        \
    EVENT(EVENT_ACT_PARY_DRAW_EXCHANGE, void)                       \
    EVENT(EVENT_ACT_PRAY_DRAW_ITEMGET, void)                        \
    EVENT(EVENT_ACT_PRAY_DRAW_RECORD, void)                         \
    EVENT(EVENT_ALL_FAVOURABLE_BUY_UPDATE, void)                    \
    EVENT(EVENT_ALL_HAPPY_GET_REWARD, void)                         \
    EVENT(EVENT_ALL_HAPPY_UPDATE, void)                             \
    EVENT(EVENT_ARENA_SINGLE_BEGIN, void)                           \
    EVENT(EVENT_ARENA_SINGLE_END, void)                             \
    EVENT(EVENT_ARENA_SINGLE_INFO, void)                            \
    EVENT(EVENT_ARENA_SINGLE_INSPIRE, void)                         \
    EVENT(EVENT_ARENA_SINGLE_PLAYER, void)                          \
    EVENT(EVENT_ARENA_SINGLE_RESULT, void)                          \
    EVENT(EVENT_ARENA_SINGLE_TIMES, void)                           \
    EVENT(EVENT_ATTR_MEDICINE_UPDATE, void)                         \
    EVENT(EVENT_BIG_TOTAL_RECHARGE, void)                           \
    EVENT(EVENT_BIND_GOLD_DAIL_GET, void)                           \
    EVENT(EVENT_BIND_GOLD_DAIL_PRE, void)                           \
    EVENT(EVENT_BIND_GOLD_DAIL_REWORD, void)                        \
    EVENT(EVENT_BOSS_BIDGE_INFO, void)                              \
    EVENT(EVENT_BOSS_THREE_INFO, void)                              \
    EVENT(EVENT_BUY_MARKET_TYPE_NUM, void)                          \
    EVENT(EVENT_CAREER_INIT, void)                                  \
    EVENT(EVENT_CASTSOUL_INFO, void)                                \
    EVENT(EVENT_CASTSOUL_PROTECT_UP, void)                          \
    EVENT(EVENT_CASTSOUL_UNLOCK, void)                              \
    EVENT(EVENT_CASTSOUL_UPLV_UPGRADE, void)                        \
    EVENT(EVENT_CHAT_BASEWINDOW, ChatLine)                          \
    EVENT(EVENT_CHAT_DROP_ITEM, void)                               \
    EVENT(EVENT_CHAT_HORN_COUNT, void)                              \
    EVENT(EVENT_CHAT_MATCH_SELF_MSG, void)                          \
    EVENT(EVENT_CHAT_MSG_COUNT_UPDATE, void)                        \
    EVENT(EVENT_CHAT_RECEIVE_MESSAGE, void)                         \
    EVENT(EVENT_CHAT_SYSTEM, void)                                  \
    EVENT(EVENT_CHAT_SYSTEM_NOTICE, void)                           \
    EVENT(EVENT_COLLECT_WORD_INFO, void)                            \
    EVENT(EVENT_CREATE_ROLE_FAIL, std::string)                      \
    EVENT(EVENT_CROSS_SERVER_CLOUD_SHOP_GET_REWARD, void)           \
    EVENT(EVENT_CROSS_SERVER_CLOUD_SHOP_INFO, void)                 \
    EVENT(EVENT_CROSS_SERVER_CLOUD_SHOP_RECORD, void)               \
    EVENT(EVENT_CROSS_SERVER_CLOUD_SHOP_REFRESH, void)              \
    EVENT(EVENT_CROSS_SERVER_GROUP_BUY, void)                       \
    EVENT(EVENT_CROSS_SERVER_GROUP_BUY_UPDATE, void)                \
    EVENT(EVENT_CROSS_SERVER_PANIC_BUY, void)                       \
    EVENT(EVENT_CROSS_SERVER_PANIC_UPDATE, void)                    \
    EVENT(EVENT_CROSS_SERVER_REWARD_GET, void)                      \
    EVENT(EVENT_DAILY_ACT_POINT, void)                              \
    EVENT(EVENT_DAILY_ACT_REWARD, void)                             \
    EVENT(EVENT_DAILY_CLOUD_SHOP_BUY, void)                         \
    EVENT(EVENT_DAILY_CLOUD_SHOP_INFO, void)                        \
    EVENT(EVENT_DAILY_CLOUD_SHOP_RESULT, void)                      \
    EVENT(EVENT_DAILY_CLOUD_SHOP_STATUS, void)                      \
    EVENT(EVENT_DAILY_DONATE_COMMIT_REFRESH, void)                  \
    EVENT(EVENT_DAILY_DONATE_GET_REWARD_REFRESH, void)              \
    EVENT(EVENT_DAILY_DONATE_REFRESH, void)                         \
    EVENT(EVENT_DAILY_DONATE_WORLD_NUM_REFRESH, void)               \
    EVENT(EVENT_DAILY_EXCHANGE, void)                               \
    EVENT(EVENT_DAILY_EXP_BACK, void)                               \
    EVENT(EVENT_DAILY_EXP_BACK_ALL, void)                           \
    EVENT(EVENT_DAILY_GET_REWARD_REFRESH, void)                     \
    EVENT(EVENT_DAILY_LANTERN_RIDDLE_INFO, void)                    \
    EVENT(EVENT_DAILY_LANTERN_RIDDLE_QUES, void)                    \
    EVENT(EVENT_DAILY_LANTERN_RIDDLE_RANK, void)                    \
    EVENT(EVENT_DAILY_LANTERN_RIDDLE_STATUS, void)                  \
    EVENT(EVENT_DAILY_MARRY_RANK, void)                             \
    EVENT(EVENT_DAILY_ONCE_RECHARGE, void)                          \
    EVENT(EVENT_DAILY_REDPACK_ITEM, void)                           \
    EVENT(EVENT_DAILY_REDPACK_LIST, void)                           \
    EVENT(EVENT_DAILY_RED_UPDATE, void)                             \
    EVENT(EVENT_DAILY_REFRESH_EGGS, void)                           \
    EVENT(EVENT_DAILY_SEVEN_LOGIN, void)                            \
    EVENT(EVENT_DAILY_SHOP_LIMIT, void)                             \
    EVENT(EVENT_DAILY_SMASH_EGGS_REFRESH, void)                     \
    EVENT(EVENT_DAILY_TOTAL_CONSUME, void)                          \
    EVENT(EVENT_DAILY_TOTAL_RECHARGE, void)                         \
    EVENT(EVENT_DAILY_TREE, void)                                   \
    EVENT(EVENT_DAN_SOUL_INFO, void)                                \
    EVENT(EVENT_DEL_TEST_LOGIN_GET, void)                           \
    EVENT(EVENT_DEL_TEST_RED_PACKET_REFRESH, void)                  \
    EVENT(EVENT_DUNG_BOSS_HP_UPDATE, BossHpBar)                     \
    EVENT(EVENT_DUNG_BOSS_REFRESH, void)                            \
    EVENT(EVENT_DUNG_BOX_ID, void)                                  \
    EVENT(EVENT_DUNG_BUFF_BUY, void)                                \
    EVENT(EVENT_DUNG_CD, void)                                      \
    EVENT(EVENT_DUNG_CLEAR, void)                                   \
    EVENT(EVENT_DUNG_COUNT, void)                                   \
    EVENT(EVENT_DUNG_DEMONS_JUDGE, void)                            \
    EVENT(EVENT_DUNG_DROP_LIST, void)                               \
    EVENT(EVENT_DUNG_DROP_REFRESH, void)                            \
    EVENT(EVENT_DUNG_ENTER, void)                                   \
    EVENT(EVENT_DUNG_MASTER, void)                                  \
    EVENT(EVENT_DUNG_MERGE, void)                                   \
    EVENT(EVENT_DUNG_MOUNT, void)                                   \
    EVENT(EVENT_DUNG_QUIT, void)                                    \
    EVENT(EVENT_DUNG_SHOW_MSG, void)                                \
    EVENT(EVENT_DUNG_SHRIME_TOWER_NUM, void)                        \
    EVENT(EVENT_DUNG_SIDE_INFO, void)                               \
    EVENT(EVENT_DUNG_SWEEP_RESULT, void)                            \
    EVENT(EVENT_DUNG_TIMES, void)                                   \
    EVENT(EVENT_DUNG_TYPE_LIST_INFO, void)                          \
    EVENT(EVENT_EQUIP_RANK_ITEMS, void)                             \
    EVENT(EVENT_EXCHANGE_SUCCESS, void)                             \
    EVENT(EVENT_FACTION_ADMIN_LIST, void)                           \
    EVENT(EVENT_FACTION_ALL_PASS, void)                             \
    EVENT(EVENT_FACTION_APPLY, void)                                \
    EVENT(EVENT_FACTION_APPLY_LIST, void)                           \
    EVENT(EVENT_FACTION_BATTLE_CLEAR, void)                         \
    EVENT(EVENT_FACTION_BATTLE_INFO, void)                          \
    EVENT(EVENT_FACTION_BATTLE_RANK, void)                          \
    EVENT(EVENT_FACTION_BATTLE_SRV_ENTER, void)                     \
    EVENT(EVENT_FACTION_BATTLE_SRV_INFO, void)                      \
    EVENT(EVENT_FACTION_BATTLE_SRV_REWARD_STATE, void)              \
    EVENT(EVENT_FACTION_BATTLE_SRV_SCORE, void)                     \
    EVENT(EVENT_FACTION_BOSS_CLEAR, void)                           \
    EVENT(EVENT_FACTION_BOSS_DONATE, void)                          \
    EVENT(EVENT_FACTION_BOSS_ENTER, void)                           \
    EVENT(EVENT_FACTION_BOSS_INFO, void)                            \
    EVENT(EVENT_FACTION_BOSS_QUIT, void)                            \
    EVENT(EVENT_FACTION_BOX_ITEMS, void)                            \
    EVENT(EVENT_FACTION_BOX_ITEM_ADD, void)                         \
    EVENT(EVENT_FACTION_BOX_ITEM_DEL, void)                         \
    EVENT(EVENT_FACTION_BOX_REWORDS, void)                          \
    EVENT(EVENT_FACTION_CREATE, void)                               \
    EVENT(EVENT_FACTION_DINNER_BEGIN, void)                         \
    EVENT(EVENT_FACTION_DINNER_CLEAR, void)                         \
    EVENT(EVENT_FACTION_DINNER_DRINK, void)                         \
    EVENT(EVENT_FACTION_DINNER_ENTER, void)                         \
    EVENT(EVENT_FACTION_DINNER_QUESTION, void)                      \
    EVENT(EVENT_FACTION_DINNER_UPDATE, void)                        \
    EVENT(EVENT_FACTION_FORBID_TALK, void)                          \
    EVENT(EVENT_FACTION_HISTORYS, void)                             \
    EVENT(EVENT_FACTION_INFO_DETAIL, void)                          \
    EVENT(EVENT_FACTION_KICK_MEMBER, void)                          \
    EVENT(EVENT_FACTION_LIST_INFO, void)                            \
    EVENT(EVENT_FACTION_MEMBERS, void)                              \
    EVENT(EVENT_FACTION_MEMBER_JOB_CHANGE, void)                    \
    EVENT(EVENT_FACTION_PROTECT_CLEAR, void)                        \
    EVENT(EVENT_FACTION_PROTECT_ENTER, void)                        \
    EVENT(EVENT_FACTION_QUIT, void)                                 \
    EVENT(EVENT_FACTION_REDPACK_INFO, void)                         \
    EVENT(EVENT_FACTION_REDPACK_ITEM, void)                         \
    EVENT(EVENT_FACTION_REDPACK_QUOTA, void)                        \
    EVENT(EVENT_FACTION_REDPACK_REWORDS, void)                      \
    EVENT(EVENT_FACTION_RENAME, void)                               \
    EVENT(EVENT_FACTION_SIGN_ON, void)                              \
    EVENT(EVENT_FACTION_SKILL_UP, void)                             \
    EVENT(EVENT_FAIRY_UPDATE, void)                                 \
    EVENT(EVENT_FESTIVAL_BOSS_UPDATE, void)                         \
    EVENT(EVENT_FLOW_GIFT_REFRESH, void)                            \
    EVENT(EVENT_FORCE_UP, void)                                     \
    EVENT(EVENT_FRIEND_CHAT_MSG, void)                              \
    EVENT(EVENT_FRIEND_CHAT_RED, void)                              \
    EVENT(EVENT_FRIEND_ENEMY_ITEM_USE, void)                        \
    EVENT(EVENT_FRIEND_ENEMY_UPDATE, void)                          \
    EVENT(EVENT_FRIEND_INFO_UPDATE, void)                           \
    EVENT(EVENT_FRIEND_INVITE, void)                                \
    EVENT(EVENT_FRIEND_LIST_UPDATE, void)                           \
    EVENT(EVENT_FRIEND_RECENTLY_UPDATE, void)                       \
    EVENT(EVENT_FRIEND_RECOMMEND, void)                             \
    EVENT(EVENT_FRIEND_SYSTEM_MSG, void)                            \
    EVENT(EVENT_GODANIMAL_ADD_HELP_NUM, void)                       \
    EVENT(EVENT_GODANIMAL_BAG_UPDATE, void)                         \
    EVENT(EVENT_GODANIMAL_EQUIP_UPDATE, void)                       \
    EVENT(EVENT_GODANIMAL_STRENGTHEN_UPDATE, void)                  \
    EVENT(EVENT_GOLD_DAIL_GET, void)                                \
    EVENT(EVENT_GOLD_DAIL_PRE, void)                                \
    EVENT(EVENT_GOLD_DAIL_REWORD, void)                             \
    EVENT(EVENT_GUIDE_END, void)                                    \
    EVENT(EVENT_HEROTEST_CLEAR, void)                               \
    EVENT(EVENT_HEROTEST_ENTER, void)                               \
    EVENT(EVENT_ICEFIRE_ENTER_INFO, void)                           \
    EVENT(EVENT_IN_THE_SMALL_HOURS, void)                           \
    EVENT(EVENT_IN_THE_SMALL_HOURS_24, void)                        \
    EVENT(EVENT_ITEM_DRAW_ALL_RECORD, void)                         \
    EVENT(EVENT_ITEM_DRAW_OWN_RECORD, void)                         \
    EVENT(EVENT_KING_PALACE_INFO, void)                             \
    EVENT(EVENT_KING_PALACE_REWARD, void)                           \
    EVENT(EVENT_LUCKY_TREASURE_FAIL, void)                          \
    EVENT(EVENT_LUCKY_TREASURE_UPDATE, void)                        \
    EVENT(EVENT_MAINTASK_ACC_MENU, void)                            \
    EVENT(EVENT_MAINUI_RED_TIPS, MainUIRedTips)                     \
    EVENT(EVENT_MAIN_NOTICE, void)                                  \
    EVENT(EVENT_MAIN_TRAILER_STATUE, void)                          \
    EVENT(EVENT_MARKET_SEARCH_ITEM, void)                           \
    EVENT(EVENT_MARKET_TYPE_NUM, void)                              \
    EVENT(EVENT_MARRY_HEARTLOCK_UPDATE, void)                       \
    EVENT(EVENT_MARRY_ICON_UPDATE, void)                            \
    EVENT(EVENT_MARRY_SCENE_ENTER, void)                            \
    EVENT(EVENT_MERGE_COLLECT_WORD_INFO, void)                      \
    EVENT(EVENT_MERGE_DONATE_GET_REWARD_REFRESH, void)              \
    EVENT(EVENT_MERGE_DONATE_REFRESH, void)                         \
    EVENT(EVENT_MERGE_DONATE_WORLD_NUM_REFRESH, void)               \
    EVENT(EVENT_MERGE_HAPPY_UPDATE, void)                           \
    EVENT(EVENT_MERGE_SERVER_CLOUD_SHOP_BUY, void)                  \
    EVENT(EVENT_MERGE_SERVER_CLOUD_SHOP_INFO, void)                 \
    EVENT(EVENT_MERGE_SERVER_CLOUD_SHOP_RESULT, void)               \
    EVENT(EVENT_MERGE_SERVER_CLOUD_SHOP_STATUS, void)               \
    EVENT(EVENT_MERGE_SERVER_SEVEN_LOGIN, void)                     \
    EVENT(EVENT_MERGE_TOTAL_RECHARGE, void)                         \
    EVENT(EVENT_NETWORK_CAREER, void)                               \
    EVENT(EVENT_NETWORK_COMPOSE, void)                              \
    EVENT(EVENT_NETWORK_SHOP, void)                                 \
    EVENT(EVENT_NETWORK_TASK, void)                                 \
    EVENT(EVENT_NETWORK_TITLE, ServerMessage)                       \
    EVENT(EVENT_NEWFUNCTION_UNLOCK, void)                           \
    EVENT(EVENT_NPC_BUFF, ServerMessage)                            \
    EVENT(EVENT_ONLINE_INFO, void)                                  \
    EVENT(EVENT_ONLINE_ITEM_GET, void)                              \
    EVENT(EVENT_ONLINE_ITEM_PRE, void)                              \
    EVENT(EVENT_OPEN_MARRY_STATUS_REFRESH, void)                    \
    EVENT(EVENT_OPEN_RANK_INFO, void)                               \
    EVENT(EVENT_OPEN_SERVER_ASSISTANCE_UPDATE, void)                \
    EVENT(EVENT_OPEN_SERVER_BOSS_KILL, void)                        \
    EVENT(EVENT_OPEN_SERVER_CLOUD_SHOP_BUY, void)                   \
    EVENT(EVENT_OPEN_SERVER_CLOUD_SHOP_INFO, void)                  \
    EVENT(EVENT_OPEN_SERVER_CLOUD_SHOP_RESULT, void)                \
    EVENT(EVENT_OPEN_SERVER_CLOUD_SHOP_STATUS, void)                \
    EVENT(EVENT_OPEN_SERVER_DAY, void)                              \
    EVENT(EVENT_OPEN_SERVER_DRAW_INFO, void)                        \
    EVENT(EVENT_OPEN_SERVER_DRAW_ITEM, void)                        \
    EVENT(EVENT_OPEN_SERVER_FACTION_ITEM, void)                     \
    EVENT(EVENT_OPEN_SERVER_FACTION_LIST, void)                     \
    EVENT(EVENT_OPEN_SERVER_GROUP_BUY, void)                        \
    EVENT(EVENT_OPEN_SERVER_KING_ITEM, void)                        \
    EVENT(EVENT_OPEN_SERVER_MARRY_RANK, void)                       \
    EVENT(EVENT_OPEN_SERVER_PET_REBATE, void)                       \
    EVENT(EVENT_OPEN_SERVER_RANK, void)                             \
    EVENT(EVENT_OPEN_SERVER_RANK_GET_REWARD, void)                  \
    EVENT(EVENT_OPEN_SERVER_REWARD_GET, void)                       \
    EVENT(EVENT_OPEN_SERVER_SEVEN_LOGIN, void)                      \
    EVENT(EVENT_OPEN_SERVER_TIME, void)                             \
    EVENT(EVENT_OPEN_SERVER_TOTAL_RECHARGE, void)                   \
    EVENT(EVENT_OPEN_SERVER_TRIP_INFO, void)                        \
    EVENT(EVENT_OPEN_SERVER_TRIP_PROC, void)                        \
    EVENT(EVENT_PEAKEDNESS_BUY_COUNT, void)                         \
    EVENT(EVENT_PEAKEDNESS_ENTER, void)                             \
    EVENT(EVENT_PEAKEDNESS_GETREWARD, void)                         \
    EVENT(EVENT_PEAKEDNESS_INFO, void)                              \
    EVENT(EVENT_PEAKEDNESS_MATCH_BEGIN, void)                       \
    EVENT(EVENT_PEAKEDNESS_MATCH_CANCLE, void)                      \
    EVENT(EVENT_PEAKEDNESS_MULTIPLE_SERVER_RANK, void)              \
    EVENT(EVENT_PEAKEDNESS_SINGLE_SERVER_RANK, void)                \
    EVENT(EVENT_PET_AUTO_SWALLOW, void)                             \
    EVENT(EVENT_PET_EXP_UPDATE, void)                               \
    EVENT(EVENT_PET_FIGHTNUM_UPDATE, void)                          \
    EVENT(EVENT_PET_SHOW_CHANGE, void)                              \
    EVENT(EVENT_PET_SKILL_UNLOCK, void)                             \
    EVENT(EVENT_PET_STAGE_EXP, void)                                \
    EVENT(EVENT_PET_UNLOCKED_LIST, void)                            \
    EVENT(EVENT_PLAYER_BUY_MARKET_ITEM_IPDATE, void)                \
    EVENT(EVENT_RANK, void)                                         \
    EVENT(EVENT_RECHARGE_DAILY_STATE, void)                         \
    EVENT(EVENT_RECHARGE_DAILY_SUM_GET, void)                       \
    EVENT(EVENT_RECHARGE_DAY_GIFT_INIT, void)                       \
    EVENT(EVENT_RECHARGE_FIRST_STATE, void)                         \
    EVENT(EVENT_RECHARGE_GOLDBING_GIFT, void)                       \
    EVENT(EVENT_RECHARGE_INVEST_BUY, void)                          \
    EVENT(EVENT_RECHARGE_INVEST_GET, void)                          \
    EVENT(EVENT_RECHARGE_INVEST_ICON, void)                         \
    EVENT(EVENT_RECHARGE_LIST, void)                                \
    EVENT(EVENT_RECHARGE_MONTH_GET, void)                           \
    EVENT(EVENT_RECHARGE_MONTH_INFO, void)                          \
    EVENT(EVENT_RECHARGE_MONTH_REBACK, void)                        \
    EVENT(EVENT_ROLE_CAREER_NAME_CHANGE, void)                      \
    EVENT(EVENT_ROLE_HEAD_CHANGE, void)                             \
    EVENT(EVENT_ROLE_HP_MP_POOL, void)                              \
    EVENT(EVENT_ROLE_NAME_CHANGE, void)                             \
    EVENT(EVENT_ROLE_RELOGIN, void)                                 \
    EVENT(EVENT_ROLE_TRANSFER, void)                                \
    EVENT(EVENT_RUNE_ATTR_UPDATE, void)                             \
    EVENT(EVENT_RUNE_EXP_UPDATE, void)                              \
    EVENT(EVENT_RUNE_GET, void)                                     \
    EVENT(EVENT_RUNE_GET_REWORD, void)                              \
    EVENT(EVENT_RUNE_TOWERNUM_UPDATE, void)                         \
    EVENT(EVENT_SEVEN_LOGIN_INFO, void)                             \
    EVENT(EVENT_SKILL_SLOT_UPDATE, void)                            \
    EVENT(EVENT_SKILL_UPDATE, void)                                 \
    EVENT(EVENT_SPEECH_DOWNLOAD_VOICE, void)                        \
    EVENT(EVENT_SPEECH_FINISH, void)                                \
    EVENT(EVENT_SPEECH_PLAY_FINISH, void)                           \
    EVENT(EVENT_SPEECH_RECORD_CANCEL, void)                         \
    EVENT(EVENT_SPEECH_RECORD_FINISH, void)                         \
    EVENT(EVENT_SPIRIT_ACTIVATE_UPDATE, void)                       \
    EVENT(EVENT_SPIRIT_ATTR, void)                                  \
    EVENT(EVENT_SPIRIT_CHANGE_UPDATE, void)                         \
    EVENT(EVENT_SPIRIT_CONSUME_UPDATE, void)                        \
    EVENT(EVENT_SPIRIT_DECOMPOSE, void)                             \
    EVENT(EVENT_SPIRIT_EQUIPED_UPDATE, void)                        \
    EVENT(EVENT_SPIRIT_UPDATE, void)                                \
    EVENT(EVENT_SPIRIT_UPGRADE_UPDATE, void)                        \
    EVENT(EVENT_TEAMMATE_INFO_UPDATE, void)                         \
    EVENT(EVENT_TEAM_AUTOJOIN_CHANGE, void)                         \
    EVENT(EVENT_TEAM_CREATE, void)                                  \
    EVENT(EVENT_TEAM_DUNG_STATE, void)                              \
    EVENT(EVENT_TEAM_IA_LIST_UPDATE, void)                          \
    EVENT(EVENT_TEAM_ICON_UPDATE, void)                             \
    EVENT(EVENT_TEAM_INVITE_LIST, void)                             \
    EVENT(EVENT_TEAM_LIST_UPDATE, void)                             \
    EVENT(EVENT_TEAM_MATCHING_INFO, void)                           \
    EVENT(EVENT_TEAM_MATCHING_LEADER, void)                         \
    EVENT(EVENT_TEAM_MATCHING_TEAMMATE, void)                       \
    EVENT(EVENT_TEAM_QUIT, void)                                    \
    EVENT(EVENT_TEAM_READY, void)                                   \
    EVENT(EVENT_TEAM_REMOVE_TEAMMATE, void)                         \
    EVENT(EVENT_TEAM_TARGET_UPDATE, void)                           \
    EVENT(EVENT_THREEPK_INFO, void)                                 \
    EVENT(EVENT_THREEPK_RELAM_INFO, void)                           \
    EVENT(EVENT_TOPDUEL_BUY_COUNT, void)                            \
    EVENT(EVENT_TOPDUEL_CLEAR, void)                                \
    EVENT(EVENT_TOPDUEL_CORPS_APPLY, void)                          \
    EVENT(EVENT_TOPDUEL_CORPS_INVITE, void)                         \
    EVENT(EVENT_TOPDUEL_CORPS_LIST, void)                           \
    EVENT(EVENT_TOPDUEL_CREATE_CORPS, void)                         \
    EVENT(EVENT_TOPDUEL_ENTER, void)                                \
    EVENT(EVENT_TOPDUEL_ICON_CHOOSE, void)                          \
    EVENT(EVENT_TOPDUEL_INFO, void)                                 \
    EVENT(EVENT_TOPDUEL_MATCHING, void)                             \
    EVENT(EVENT_TOPDUEL_NAME_UPDATE, void)                          \
    EVENT(EVENT_TOPDUEL_RANK, void)                                 \
    EVENT(EVENT_TOPDUEL_REWARD, void)                               \
    EVENT(EVENT_TOPDUEL_TEAM_READY, void)                           \
    EVENT(EVENT_TOPDUEL_UPDATE, void)                               \
    EVENT(EVENT_UI_CALLBACK, TabWish)                               \
    EVENT(EVENT_UPDATE_RED_VIP, void)                               \
    EVENT(EVENT_USED_ITEM, void)                                    \
    EVENT(EVENT_USED_MEDICINE, void)                                \
    EVENT(EVENT_VIP_INFO_UPDATE, void)                              \
    EVENT(EVENT_WELFARE_DAILY_SIGN, void)                           \
    EVENT(EVENT_WELFARE_DAILY_SIGN_ACC, void)                       \
    EVENT(EVENT_WELFARE_DAILY_SIGN_INFO, void)                      \
    EVENT(EVENT_WELFARE_GET_LEVREWARD, void)                        \
    EVENT(EVENT_WELFARE_ONTAB_CHANGE, void)                         \
    EVENT(EVENT_WING_ADVANCED, void)                                \
    EVENT(EVENT_WING_LEV_UP, void)                                  \
    EVENT(EVENT_WING_STAR_UP, void)                                 \
    EVENT(EVENT_WING_STATE_CHANGE, void)                            \
    EVENT(EVENT_WORLDSERVER_BOSS_INFO, void)                        \
    EVENT(EVENT_WORLDSERVER_BOSS_UPDATE, void)                      \
    EVENT(EVENT_WORLDSERVER_INFO, void)                             \
    EVENT(EVENT_WORLDSERVER_PLUNDER_GOAL, void)                     \
    EVENT(EVENT_WORLDSERVER_PLUNDER_SERVER, void)                   \
    EVENT(EVENT_WORLD_BOSS_ANGER_UPDATE, void)                      \
    EVENT(EVENT_WORLD_BOSS_LIST, void)                              \
    EVENT(EVENT_WORLD_BOSS_TIRED, void)                             \
    EVENT(EVENT_WORLD_BOSS_UPDATE, void)                            \
    EVENT(EVNET_ACTIVITY_ICON, void)                                \
    EVENT(EVNET_ITEM_DRAW_ITEMS, void)                              \
    EVENT(EVENT_DRAGON_INFO_UPDATE, void)

// Numbers the events by their place in the list, so nobody counts by hand and no two share a
// number; a name entered twice stops the compiler. The enum is scoped, which keeps its names from
// clashing with the constants of the same names below. A new event in the alphabetical part moves
// all that follow it by one, so don't save such a number or send it to a program built from
// another list.
enum class EventId {
    // Takes 0, so that an id left at zero belongs to no event. The count goes on from here:
    // EVENT_UPDATOR_REWARD is 1, EVENT_UPDATOR_PROGRESS 2, EVENT_ROLE_MOVE 22.
    None,
// For the enum a line of the list shrinks to its name and a comma; the data type is dropped, as an
// enumerator can't carry one. The comma after the last event is what lets `Count` follow directly.
// The macro has to be undefined before the constants are made, because they define it again with
// another content.
#define EVENT(name, data) name,
    // Without a parenthesis behind it, `EVENT` is passed on as a bare name and expands only once
    // the list has put it before its pairs. `Count` comes out one above EVENT_DRAGON_INFO_UPDATE,
    // the last event, because `None` is counted too. An array of `Count` elements can therefore be
    // indexed by an event's id as it is, with element 0 left over.
    EVENT_LIST(EVENT)
#undef EVENT
        Count
};

// Makes the constants that features use: EVENT_ROLE_MOVE becomes an `Event<Cell>` whose id is 22.
// `inline` gives the whole program one object of each, though many files include this header.
// `constexpr` lets the id stand where the compiler needs a constant, as in `case
// EVENT_ROLE_MOVE.id:`. The semicolon belongs to the macro, since the list puts nothing between
// its lines. The enum has to stand above, as its values are read here.
#define EVENT(name, data) inline constexpr Event<data> name{static_cast<int>(EventId::name)};
// `EVENT` is undefined again afterwards, so the short word stays free for the files that include
// this one. `EVENT_LIST` itself remains: a further table over the events, say of their names for a
// log, can define its own `EVENT`, expand the list and undefine it, and then can't fall out of
// step with the numbers.
EVENT_LIST(EVENT)
#undef EVENT
