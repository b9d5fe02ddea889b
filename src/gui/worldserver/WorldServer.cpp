// The servers of the world server as islands in one sea, and the journeys between them.
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "core/system/ResPathManager.h"
#include "ctrl/contests/WorldServerController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/node/Action.h"

using namespace GameConfig;

namespace {

// Lays the known servers out on eight islands, puts the role's picture on the island where the
// role is, and turns a touch into a journey. Everything is drawn once in the constructor and no
// event is listened to, so later changes do not show while the page is open. A touch goes through
// choose, which may refuse with a message, and then travel, which sends the request and closes the
// layers.
constexpr size_t kIslands = 8;
constexpr float kHead = 90, kBob = 8;
constexpr Vec2 kHeadAt{20, 60};  // from the middle of its island
// The values are text numbers. They start at 1 because choose uses 0 for no refusal.
enum Text { kTooLow = 1, kIsHere, kClosed, kOwn, kNoPlunder = 9 };  // of the section "worldServer"

}  // namespace

class WorldServer final : public UIer {
public:
    WorldServer() : UIer("ShiJieFu.JiChu") {
        const RoleBaseVo& role = RoleController::getInstance().roleBaseVo;
        setText("Time", WorldServerController::nextUpdate());
        auto& face = getControl<Image>("Image_touxiang");
        GM::setHeadCircle(&face, kHead);
        ResPathManager::getRoleHead(
            {.career = role.career, .isGarden = true, .face_id = role.face_id, .rid = role.rid, .srv_id = role.srv_id, .imageHead = &face});
        getControl("Button_12").setVisible(role.mode_ex_type == ModeEx::worldserver);
        setControlTouch("Button_12", [this] { travel(world_._ownSrvId); });
        // Islands beyond the list get an empty id: with five servers, Panel_6 to Panel_8 are left
        // without background and touch. Servers after the eighth have no island.
        for (size_t i = 0; i < kIslands; ++i)
            showIsland(getControl(fmt::format("Panel_{}", i + 1)), i < world_._srvList.size() ? world_._srvList[i] : "");
    }

private:
    static bool isHighEnough() {
        return RoleController::getInstance().roleBaseVo.lev >= GetConfig("kfWorld")["misc"]["kf_world_enter_lv"].toInt();
    }

    void showIsland(Node& island, const std::string& srvId) {
        getControl(island, "bg").setVisible(!srvId.empty());
        if (srvId.empty()) return;
        const bool isOwn = srvId == world_._ownSrvId, isHere = srvId == world_._curSrvId;
        setText(island, "Text_1", isOwn ? Language::get("worldServer", kOwn) : GM::getSrvName(srvId));
        // Marks the islands that are neither the role's own nor its present one, and only once its
        // level is high enough.
        getControl(island, "Image_1").setVisible(!isOwn && !isHere && isHighEnough());
        setControlTouch(island, [this, srvId] { choose(srvId); });
        if (!isHere) return;
        Node& head = getControl("Image_juese");
        head.setVisible(true);
        head.bind({.shift = kHeadAt});
        // The head is taken from its former parent first, so that it hangs on the island and
        // kHeadAt counts from there.
        island.add(head.detach());
        // Up by 8 in half a second and down by 8 in the next, so each round ends where it began
        // and the picture does not drift.
        getControl("Image_55").run(Act::forever(Act::sequence(Act::moveBy(0.5, {0, kBob}), Act::moveBy(0.5, {0, -kBob}))));
    }

    void choose(const std::string& srvId) {
        // The first reason that holds is the one told: a role of too low a level reads kClosed
        // while the activity is off, and kTooLow only when both activities are on.
        const int refusal = !WorldServerController::isOn(ActivityIconId::worldServer) ? kClosed
            : !WorldServerController::isOn(ActivityIconId::plunder)                   ? kNoPlunder
            : !isHighEnough()                                                         ? kTooLow
            : srvId == world_._curSrvId                                               ? kIsHere
                                                                                      : 0;
        if (refusal) Message::showMsg(Language::get("worldServer", refusal));
        else travel(srvId);
    }

    void travel(const std::string& srvId) {
        // The way home is a Leave without a server id; any other server needs Go with its id.
        // Button_12 comes here directly, without the checks of choose.
        if (srvId == world_._ownSrvId) world_.c12271(WorldServerController::Leave);
        else world_.c12271(WorldServerController::Go, srvId);
        // Comes last, because closing the layers may take this page with it.
        UIManager::closeAllRunningUILayer();
    }

    WorldServerController& world_ = WorldServerController::getInstance();
};

WINDOW("worldserver.WorldServer", WorldServer)
