// What belongs to no single feature: platform, account, server time, restart and repair, and the small display
// and game routines that all windows share.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Value.h"
#include "engine/node/Node.h"
#include "engine/ui/Widgets.h"

struct Price;
struct RedPoint {
    std::optional<Vec2> pos = {};  // counts when the dot is made; else it is near the top right corner
    std::string text = {};
};

struct Clipping {
    bool round = false;
    bool inverted = false;
};

class GM {
public:
    // --- The run
    static void init();  // before the start screen
    static std::string getAccount();
    static void setAccount(std::string_view account);
    static double getFPS();
    static std::string formatVersion(int number, int kind = 0);
    static std::string getCurrentTime();  // "08:05", the device's
    static void callExit();
    static void enableBackPress(Node& node);  // the phone's back key asks to leave, while the node lives
    static bool isIOS();
    static bool isAndroid();
    static bool isWin();  // the desktop build
    static bool isIPhoneX();
    static bool isTest();
    static bool isCheckingVersion();  // review mode
    static std::string getAppVersion();

    static inline int64_t TimeDifference = 0;  // server clock minus device clock
    static int64_t getCurServerTime();

    static void receiveMemoryWarning();
    static void removeAllAndRestartGame();
    static void restartGame();  // back to the start screen, with a new session
    static void removeCachedResources();  // asks, repairs and restarts
    static void resetSplitDownloadedState();
    static void downloadSplitPack(Node* host, std::function<void()> callback);
    static std::string getSrvName(std::string_view serverId);  // "" for an unknown one
    // Of fields without their braces.
    static Value loadDataString(std::string_view text) { return Value::parseLiteral("{" + std::string(text) + "}"); }
    static bool isJsonString(std::string_view text);

    static inline bool isSendedRoleInfo = false;
    static inline bool IsDrawPathLine = false;
    static void showMapDataObjects(int mapId);  // for developers: what the map's file places, in place of what stands there

    // --- Red dots, pictures and texts
    static Image* updateRedPoint(Node* node, bool visible, const RedPoint& options = {});
    static bool hasRedPoint(const Node* node);
    static void setbtnGetEffect(Node* button, bool state, int id = 9020);
    static std::unique_ptr<Label> createLabel(std::string_view text, int size, std::optional<Color> color = {}, bool isOutLine = false,
        Color outLineColor = {0, 0, 0, 255}, int outLineSize = 1);
    static std::unique_ptr<Image> createImage(std::string_view path, bool noasync = false);
    // Levels above GameConfig::topLev show as peak levels, with their own badge or mark; a later call with an ordinary
    // level takes that back.
    static void showRoleLevImg(int lev, Label* textLev, Image* textLevBg, std::string_view initBgPath = "");
    static void showRoleLevStr(int lev, Label* textLev, bool withLv = true);  // "Lv.85", or "85"
    static void setHeadCircle(Image* head, float diameter);  // a round head of that size, whatever its picture's
    // Shows of a node only what the stencil covers: its box, or the circle in it.
    static void setClippingNodeEnabled(Node* node, const Rect& stencil, const Clipping& options = {});
    static Color convertToRGB(std::string_view hex) { return Color::hex(hex); }
    static void shakeAnim(Node* node, double time, float scale, float angle, std::function<void()> callback = {},
        bool repeatForever = false, float defScale = 1, double delayTime = 0);

    // --- Items, words and small game rules
    static bool showItemSourceTips(const std::vector<Price>& prices);  // true: it shows how to get the first that is too dear
    static void quickBuyCheck(
        std::string_view tipsKey, int bid, int64_t needNum, std::function<void()> buyAndUseCall = {}, Node* parent = nullptr);
    static bool filterSensitiveWords(std::string_view text);
    static bool isBossMonster(int type);
    static int getObjRange(int objectType);
    static std::string getBuffStatusTips(int status);
    static int getShadowType(int objectType, int monsterType = 0);
    static bool isTransformSkill(int skillId);
    static void setObjDisappear(Node* object, bool disappears, int type);
    static double expRatio(double ratio);
};
