// Codes, colours and short texts that the whole game shares. Numbers are those of the server and of the data
// tables, gaps included. A look-up with an unknown key gives a neutral answer: white, 0 or an empty text.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Geometry.h"

namespace GameConfig {

// ---- the scene and the figures
inline constexpr int GRID_WIDTH = 30, GRID_HEIGHT = 30;  // pixels of a cell of the walk grid
inline constexpr double PI_180 = 3.14159265358979323846 / 180;
inline constexpr int MAP_MOVE_OFFSET = 1;
inline constexpr int PLAYER_HEIGHT_OFFSET = 70, PLAYER_WING_HEIGHT_OFFSET = 120;
inline constexpr int topLev = 370;  // a higher level shows as its remainder, with the peak mark
inline constexpr int RoleMaxLev = 600;
inline constexpr int RoleJumpPointRange = 7;  // cells
inline constexpr bool UseEightDir = false;
inline constexpr bool USE_AUTO_ATTACK = true;
inline constexpr const char* RES_SUFFIX = ".png";
inline constexpr int TAG_ANIMATE = 9999001, TAG_HURT = 9999003, TAG_JUMP = 9999004, TAG_ATTACKCLOSE = 9999005, TAG_RIDING = 9999006;
inline constexpr int HangUpPoint = 6;
inline constexpr int ItemWidth = 80, ItemHeight = 80;  // pixels of an item icon
inline constexpr Size RuneIconSize{80, 94};
namespace Distance {
inline constexpr double Pick = 2.5;  // cells
}
inline constexpr int MainTaskMaxID = 99999;
inline constexpr int AutoGuildTaskVip = 4;

// ---- what changes while the game runs
inline int MAP_OFFSET_WIN_HEIGHT = -100;  // the role stands this far above the middle of the screen
inline int MAP_CAMERA_HEIGHT = 70;
inline int COLLECT_TIME = 180;
inline int CurrentBattery = 4;  // 4 is full
inline int CurrentNetworkState = 3;
inline bool USE_HANGUP = true;
inline bool QuickFireEye = false;
inline bool IsOpenFlowerEffect = false;  // mirrors setting 37: no flower effects while true
inline bool RedTipsAction = true, GetItemAction = true, PowerChangeEff = true, TaskEffectSwitch = true, RoleLvUpEffectSwitch = true,
            ChapterEffectSwitch = true, RoleExpEffectSwitch = true, FindWayActionSwitch = true, AllEffectSwitch = true;

// ---- codes
// Kinds of scene entity.
namespace ObjectType {
inline constexpr int PLAYER = 1, MONSTER = 2, NPC = 3, ELEM = 4, PET = 5, DROP = 6, MOUNT = 7, WING = 9, SCENE_DECORATED = 10;
}
// What a figure wears and shows (Appearance::key). Most values are ids, and 0 ends what is shown.
namespace Look {
inline constexpr int Transform = 1, Mount = 2, Title = 4, Wing = 5, Weapon = 10, Cloth = 11, OffHand = 15, DropBelong = 16, Career = 17,
                     Fairy = 19, RankTitle = 20, FactionClassics = 21, Suit = 22, Talisman = 23, ChatBubble = 24, HeadFrame = 25,
                     DanSoul = 26;
}
// Facing of a figure, clockwise on the screen from right; FDirNone keeps the current one.
namespace ActionDir {
inline constexpr int FDirNone = -1, FDirRight = 0, FDirRightAndDown = 1, FDirDown = 2, FDirDownAndLeft = 3, FDirLeft = 4, FDirLeftAndUp = 5,
                     FDirUp = 6, FDirUpAndRight = 7;
}
// What a figure plays.
namespace ActionType {
inline constexpr int FStateNone = 0, FStateStand = 1, FStateMove = 2, FStateAttackMove = 3, FStateHurt = 4, FStateHorseStand = 5,
                     FStateHorseMove = 6, FStateDeath = 7, FStateSit = 8, FStateDoubleSit = 9, FStateAttack1 = 10, FStateAttack2 = 11,
                     FStateAttack3 = 12, FStateAttack4 = 13, FStateAttack5 = 14, FStateAttack6 = 15, FStateAttack7 = 16, FStateJump1 = 17,
                     FStateJump2 = 18, FStateJump3 = 19, FStateAttack8 = 20, FStateAttack9 = 21, FStateRideUp = 22, FStateRideDown = 23,
                     FStateAttack10 = 24;
}
namespace FigureType {
inline constexpr int FBODY = 0, FWEAPON = 1, FCLOTH = 2, FAUXILIARY = 3;
}
// States that buffs put on a figure.
namespace BuffStatus {
inline constexpr int FBuffStatusFreeze = 1, FBuffStatusVertigo = 2, FBuffStatusSilence = 3, FBuffStatusSleep = 4, FBuffStatusHideBody = 8,
                     FBuffStatusDisappear = 9, FBuffStatusTaunt = 17, FBuffStatusOffHangUp = 18, FBuffStatusPetCatch = 40;
}
namespace ElemType {
inline constexpr int Passageway = 1, Collide = 2, Collect = 3, Treasure = 4, Trap = 5, AutoPickup = 6, Jump = 7;
}
// Zone of a cell of the walk grid.
namespace MapGridType {
inline constexpr int SAFE = 0, Collide = 1, Shade = 2;
}
// The type of a map.
namespace SceneMode {
inline constexpr int save = 0, normal = 1, dungeon = 2, faction = 3, factionbattle = 4, serverboss = 5, topduel = 6, serverwar = 7,
                     icefire = 9, marry = 11, newplayer = 12, factionprotect = 13, herotest = 15, territory = 16, crssSrvTreasure = 18,
                     normalHangUp = 19, worldboss = 20, factionboss = 21, prison = 22, normalboss = 23, festivalboss = 24, peakedness = 25,
                     kingWorship = 26, threepk = 27, bossisland = 28, factionbattlesrv = 29;
}
// Camp kinds of a role (`mode_ex_type`); 4 to 9 are fixed camps.
namespace ModeEx {
inline constexpr int territory = 3, factionbattle = 4, athletices = 5, peakedness = 6, threepk = 7, factionbattlesrv = 8, worldserver = 10;
}
// PK modes of a role (`mode`).
namespace RoleMode {
inline constexpr int Peace = 0, Fight = 1, Team = 5;
}
// Parts of other players that the settings can hide.
namespace PlayerComponent {
inline constexpr int suit = 1, talisman = 2, danSoul = 3;
}
// Buffs with a meaning of their own.
namespace BuffBidConst {
inline constexpr int Hp = 100001, Mp = 100002, Protect1 = 100003, Protect2 = 100004, HangUpProtect = 100005;
}
// Z-order of the nodes in the main screen's window node.
namespace UILevel {
inline constexpr int TIPS_EFFECT = -50, DIALOG = 50, UI_POP = 100, ALERT = 200, TIPS = 300, MESSAGE = 350, SPLIT_DOWNLOAD = 9999;
}
namespace UIType {
inline constexpr int half = 1;
}
// When the texture of a cached image is released.
namespace ClearType {
inline constexpr int NEVER = 0, CHNAGE_SCENE_AND_DELAY = 1, IMMEDIATELY = 2, DELAY_HALF_M = 3, DELAY_FIVE_M = 6, DELAY_THIRTY_M = 7,
                     LOW_MEMORY = 8;
}
namespace MainUIMode {
inline constexpr int Icon = 1, Skill = 2;
}
// Tabs of the main screen's left panel.
namespace MainLeftBtn {
inline constexpr int Task = 1, Team = 2, IceFire = 3, herotest = 4, mapInfo = 5, factionboss = 6, factionprotect = 7, factiondinner = 8,
                     prison = 9, boss = 10, topduel = 11, festivalboss = 12, threepk = 13, bossisland = 14, plunder = 15,
                     factionbattlesrv = 16;
}
namespace MainUiEffectOrder {
inline constexpr int HangUp = 1, FindWay = 2, Collect = 3, TaskShow = 4, RoleLevelUp = 5;
}
// How path finding was started.
namespace FindWayStatus {
inline constexpr int Auto = 1, HandClick = 2;
}
namespace MapShowType {
inline constexpr int mon = 1, npc = 2, elem = 3, hangUpPoint = 4, custom = 5;
}
// Red dots that show until a feature was first opened today.
namespace DailyRedIds {
inline constexpr int EquipDraw = 1, ShopLimit = 2, DailyShopLimit = 3, GoldBindGift = 4, Invest = 5, MonthCard = 6, OpenServerRecharge = 7,
                     DailyLanternRiddle = 8, OpenServerKing = 9, DailyDropDouble = 10, DailyDungDouble = 11, OpenServerGoldDail = 12,
                     OpenServerDungShrine = 13, OpenServerBindGoldDail = 14, OpenServerTimeGift = 15, DailyOnlyYou = 16, DailyMarry = 17,
                     DailyDonate = 18, MergeDonate = 19, TopEquipDraw = 20;
}
// Kinds of automatic battle.
namespace HangUpType {
inline constexpr int Attack = 1, TaskMonster = 3, TaskCollect = 4;
}
namespace HangUpStatus {
inline constexpr int hangup = 1, normal = 2, temp = 3;
}
namespace HangUpRange {
inline constexpr int Screen = 1, Point = 2;
}
// Slots of worn equipment.
namespace EquipPos {
inline constexpr int Weapon = 0, Hand = 1, HeadWear = 2, Cloth = 3, Trousers = 4, Shoes = 5, Wrist = 6, NeckLace = 7, Ring1 = 8, Ring2 = 9,
                     Fairy = 10, HeartLock = 11, Invalid = 99;
}
namespace GoodsSource {
inline constexpr int Shop = 1, Exchange = 2;
}
namespace TaskState {
inline constexpr int UnAccept = -1, Running = 0, Finish = 1;
}
namespace TaskType {
inline constexpr int Main = 0, Other = 1, Reward = 2, Career = 3, book = 4, Guild = 5, FlySowrd = 18, Special = 100;
}
// How automatic running reaches a goal.
namespace TaskCodeClass {
inline constexpr int None = 0, Map = 1, Monster = 2, Npc = 3, Elem = 4, Coordinate = 5, Dungeon = 6, randomMonster = 7;
}
namespace TaskCondType {
inline constexpr int Chapter = 1;
}
// Why the main task cannot go on.
namespace TaskMenuType {
inline constexpr int Level = 1, Chapter = 2, CommitItem = 3, NotGetChapter = 4;
}
namespace TaskTextKey {
inline constexpr int NpcTalk = 1, Chapter = 2, RoleLevel = 3;
}
// Goal of a task (`progressCode`). OpenUI and Openui are two goals.
namespace TaskContentType {
inline constexpr int KillMon = 1, CollectItem = 2, VirtualItem = 5, FinDung = 6, EnDung = 7, Kill = 17, Identify = 27, FinTask = 34,
                     DropMon = 35, UseItem = 36, EquipItem = 37, MoveTo = 39, OpenUI = 41, EnterDung = 42, GuideDart = 55, Answer = 56,
                     EnMap = 57, Fire = 58, AcceptTask = 80, Talk = 92, KillRealmMon = 93, Ghost = 100, Openui = 102, CollectTime = 115,
                     MoveAndUseItem = 116, Monster = 128, NewMaster = 129, OpenChapter = 135, CommitItem = 138, ToMap = 150,
                     TreasureMap = 9999;
}
namespace ChapterStatus {
inline constexpr int Before = 0, Doing = 1, Boss = 2, Done = 3;
}
namespace ChapterType {
inline constexpr int MainLine = 1, Season = 4;
}
namespace ChapterActType {
inline constexpr int Precondition = 1, Consume = 2, Vip = 3;
}
namespace ChapterUpgradeType {
inline constexpr int Consume = 1, Auto = 2;
}
namespace ChapterCondType {
inline constexpr int RLevel = 1, PLevel = 2;
}
namespace GuideTriggerType {
inline constexpr int Level = 1, Scene = 2, NpcTalk = 3, NpcTask = 4, TaskOpenUI = 5, FirstOpenUI = 6, NewFunction = 7, Area = 8, Monster = 9,
                     Dungeon = 10, DungeonMonster = 11, FuWenTower = 12, EquipItem = 13, GetCareerItem = 14, BagFull = 15, ChapterDone = 16;
}
namespace StroyCheckType {
inline constexpr int Task = 1, Lv = 2, EnterMap = 3, Area = 4, Mon = 5;
}
namespace DungeonType {
inline constexpr int trial = 25, random = 30, ghost = 31, boss = 32, demon = 33, ring = 34, runetower = 35, silkhole = 37, pet = 38,
                     chapterSoul = 39, mystery = 40, shrine = 41, marry = 42, privateboss = 43, thunderTemple = 44, palace = 46;
}
// Lines of the dungeon-clear screen.
namespace DungeonClearShowType {
inline constexpr int time = 1, exp = 2, coin = 3, chapter = 4, expUp = 5, sp = 6, runeEssence = 7, runeHole = 8, item = 9, rune = 10,
                     monster = 11, score = 12, btnShow = 13, newRecord = 14, floorShow = 15, continueTips = 16, scoreBtnShow = 17,
                     runeTowerShow = 18, mysteryShow = 20, soul = 21, floorShow2 = 22, selectReward = 23, getRuneStone = 24;
}
// Team targets that dungeon screens ask for.
namespace TeamType {
inline constexpr int demon = 2, trial = 3, bookSoul = 5, marry = 6, thunderTemple = 7;
}
// Ranking boards: the ranking window to GetFlowers, then the server-opening contests, then the daily ranks.
namespace RankType {
inline constexpr int Fight = 1, Level = 2, Mount = 3, Pet = 4, RuneTower = 5, Achieve = 6, Wing = 7, Effciency = 8, SendFlowers = 9,
                     GetFlowers = 10, openFight = 11, openLevel = 12, openMount = 13, openGem = 14, openRecharge = 15, openRuneTower = 16,
                     openPet = 17, dailyRecharge = 21, dailyConsume = 22;
}
namespace QuestionStatus {
inline constexpr int Prepare = 0, Answer = 1, Card = 2, End = 3;
}
// Activities of the server's schedule.
namespace ActivityIconId {
inline constexpr int dailyRechargeTotal = 101, dailyConsumeTotal = 102, dailyRechargeOnce = 103, festivalBoss = 104, dailySeven = 105,
                     dailyTree = 106, luckyTreasure = 107, fireWork = 108, rechargeReward = 109, doubleExp = 110, allHappy = 111,
                     favourableBuy = 112, shopLimit = 113, dailyConsumeRank = 114, dailyTotalRank = 115, callBoss = 116, dailyRedPack = 117,
                     dailycloudShop = 118, dailyExchange = 119, dailyLanternRiddleShow = 126, dailyDropDouble = 127, dailyDungDouble = 128,
                     onlyYou = 129, dailyMarry = 130, dailyDonate = 131, dailyLanternRiddle = 132, dailySceneEffect = 133,
                     dailyWechatGift = 134, dailyDoubleEXP = 135, dailDoubleDungeon = 136, actPrayDraw = 137, smashEgg = 138,
                     flowerRank = 139, groupBuy = 140, panicBuy = 141, crossCloudShop = 142, icefire = 201, factionCampBoss = 202,
                     factionDinner = 203, factionprotect = 204, factionbattle = 205, factionbattlesrv = 206, kingWorship = 208,
                     worldServer = 210, plunder = 211, plunderDouble = 212;
}
// Events of the days after the server opened.
namespace openServerID {
inline constexpr int openLevel = 1, openMount = 2, openPet = 3, openRecharge = 4, openGem = 5, openFight = 6, openRuneTower = 7,
                     openRank = 8, openFcation = 9, OpenServerKing = 10, openCollectWord = 11, faction = 12, marryRank = 13, petRebate = 14,
                     doubleDungeon = 15, bossFirstKill = 16, draw = 17, minRecharge = 18, seriesLogin = 19, dungShrine = 20, timeGift = 21,
                     goldDail = 22, bindGoldDail = 23, totalRecharge = 24, dailyTotalRecharge = 25, openFlowGift = 26, ridAssistance = 27,
                     petAssistance = 28, jewelAssistance = 29, stoneAssistance = 30, marryCourtesy = 31, openCloudShop = 32, weChatGift = 33;
}
// Events of the days after servers were merged.
namespace MergeServerID {
inline constexpr int seriesLogin = 120, rechargeReward = 121, collectWord = 122, king = 123, againKing = 124, cloudShop = 125, happy = 157;
}
namespace ChatChannel {
inline constexpr int all = 0, world = 1, horn = 2, faction = 3, team = 4, near = 5, teamsystem = 6, system = 12;
}
// Kinds of the parts and links in a chat message.
namespace ChatEvent {
inline constexpr int text = 1, expression = 2, itemlink = 3, teamrequest = 4, itemget = 5, maplink = 6, factionrecurit = 7, marketAd = 8,
                     openui = 9, worldboss = 10, ridgeElem = 11, bosshomelink = 12, sendFlowers = 13, rolemenu = 14, bossisland = 15,
                     factionRedPack = 16, emotion = 17, applymaster = 18, factionpray = 19;
}
// A system line carries a set of these, one bit each, from 1.
namespace SystemMsgType {
inline constexpr int chatSystem = 1, topSystem = 2, chatHearsay = 3, topHearsay = 4, faction = 5, team = 6, team2 = 7, logistics = 8,
                     logisticsThree = 9;
}
// Pixel formats that an image can be kept in.
enum class RenderType { A8, RGBA4444, RGBA8888, RGBA5551, RGBA565 };
namespace ServerStatus {
inline constexpr const char *Hide = "1", *Test = "2", *Stop = "3", *Forbid = "4", *Normal = "5";
}
namespace BagCode {
inline constexpr const char *Bag = "bag", *Equip = "eqm", *Storage = "store";
}
namespace ItemUseType {
inline constexpr int OverlayOnce = 500;
}

inline constexpr int ActionJumpIds[] = {17, 18, 19};
inline constexpr int ActionAttack[] = {10, 11, 12, 13, 14, 15, 16, 20, 21, 24};
bool isJumping(int action);
bool isAttacking(int action);

// ---- colours
inline constexpr Color DEFAULT{210, 242, 255}, WHITE{240, 250, 255}, GREEN{90, 226, 166}, BLUE{134, 218, 248}, PURPLE{230, 142, 255},
    YEYYLOW{255, 240, 86}, ORANGE{255, 166, 80}, RED{255, 84, 84}, PINK{255, 84, 155}, NAME_GREEN{0, 255, 12}, NAME_BLUE{41, 202, 255},
    NAME_YEYYLOW{240, 240, 10}, NAME_PURPLE{210, 65, 255}, PURE_RED{255, 0, 0}, GREY{127, 127, 127}, SELL_GREEN{16, 128, 20},
    NORMAL_TEXT{10, 50, 60};
inline constexpr int TaskDescSize = 20;
inline constexpr Color TaskDescColor{214, 240, 250};

// By item quality (0 white, 1 blue, 2 purple, 3 orange, 4 red, 5 pink) where nothing else is said.
namespace ColorMap {
Color item(int quality);
Color itemY(int quality);
std::string itemEx(int quality);  // six hexadecimal digits, for rich text
std::string equipDraw(int quality);  // the same
std::string image(int quality);  // title bar of the item tips
std::string name(int quality);  // "橙"
std::string nameTxt(int quality);  // "橙色"
std::string qualityEffect(int quality);  // animation laid on icons; "" for none
Color map(int quality);  // of a point on the map windows, 1 to 6
Color money(int code);
Color pet(int rare);  // 1 to 4
Color senior(int grade);  // 1 to 3
std::string seniorPic(int grade);
}
Color YLJewelTypeColor(int type);  // 0 to 4
Color MonNameColor(int kind);  // 1 to 4
Color taskColList(int taskType);
struct PKColor {
    Color outline, text{255, 255, 255};
    int outlineSize = 2;
};
PKColor PKModeColor(int mode);

// ---- short texts
std::string CareerName(int career);
std::string SkillType(int type);
std::string CharNum(int number);  // 0 to 10: "零" to "十"
std::string WeekDayCN(int day);  // 1 is Sunday: "日"
std::string PetQualityStr(int rare);
namespace PetNature {
std::string petType(int type);
std::string rare(int rare);
std::string character(int character);
}
std::string TrialBossJudgeTxt(int grade);  // 1 to 5: "S" to "D"
std::string StarNum(int stars);
std::string MonType(int type);
std::string FactionJobName(int position);  // 1 is the highest
std::string EquipPosName(int pos);
std::string DecorationPosName(int pos);  // 1 to 6
std::string ChannelName(int channel);
std::string ChannelIcon(int channel);  // image under "UIImages/", without its ending
std::string TextFont(int number);  // 1: the face of most texts
std::string ChapterUiMap(int page);  // window module of a chapter page
std::string MainLeftPanel(int button);  // panel module of a MainLeftBtn

// ---- equipment
int EquipTypePos(int itemType);  // EquipPos of an equipment item's type, else Invalid
int EquipTypeSort(int itemType);  // weight in the sorted bag, smaller first; 100 for other types
struct EquipSlot {
    int code = 0;
    std::string name, res;  // `res`: picture of the empty slot
};
const EquipSlot& EquipPosMap(int pos);  // 0 to 9; an empty `res` for every other
int CareerBaseFashion(int career, int look);  // model of an empty Look::Weapon, Cloth or OffHand; 0 for none
int SuitTypeEffect(int suit);  // animation of a suit effect; 0 for none

// ---- windows and currencies, from the data tables
const std::string& UiMap(int uiId);  // window module; "" for an id that opens nothing
std::vector<int> ChatOpenUI(int openId);  // window id and tabs that a chat link opens; empty for none
struct Money {
    int code = 0;  // 0: no such currency
    std::string atom, name;  // `atom`: field of the role's currencies
    int itemBid = 0;  // the item that stands for it
    Color color;
};
const Money& MoneyCodeMap(int code);
int MoneyCodeMap(std::string_view atom);  // 0 for none
int MoneyOfItem(int bid);  // the currency that an item stands for; 0 for none

}
