// The plunder of elixirs: what each server has, how far the role has got, and the ways to take one or to hand it in.
#include <algorithm>

#include "controls/ItemIcon.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/config/SoulConfig.h"
#include "core/message/Message.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/contests/WorldServerController.h"
#include "ctrl/growth/DanSoulController.h"
#include "engine/base/Format.h"

using namespace GameConfig;

namespace {

// Compares the servers by their elixirs, shows the goals and the dan soul, and starts the ways to
// take, guard or hand in an elixir. The server list is copied and sorted once on opening; later
// events renew the figures in that fixed order, because the chosen row's index is also the index
// into servers_. Each way out goes through setOut, which closes the layers before it starts.
constexpr int kDanSoul = 552, kDanSoulTab = 2;  // a window
constexpr int kNotDouble = 54301;  // a notice
enum Text { kTake = 5, kGuard, kNoPlunder = 9, kNoElixir = 11 };  // of the section "worldServer"

}  // namespace

class WorldServerPlunder final : public UIer {
public:
    WorldServerPlunder() : UIer("ShiJieFu.XianDan"), row_(takeRow<Button>("Image_Item")) {
        setControlTouch("Btn_Lueduo", &WorldServerPlunder::go);
        setControlTouch("Btn_Tijiao", [this] {
            // Without an elixir the page stays open, since setOut is not reached.
            if (!WorldServerController::heldElixir()) return Message::showMsg(Language::get("worldServer", kNoElixir));
            setOut([this] { world_.atHome(WorldServerController::commitMed); });
        });
        on(EVENT_WORLDSERVER_PLUNDER_SERVER, &WorldServerPlunder::showServers);
        on(EVENT_WORLDSERVER_PLUNDER_GOAL, &WorldServerPlunder::showGoals);
        on(EVENT_DAN_SOUL_INFO, &WorldServerPlunder::showDanSoul);
        servers_ = world_.serverList;
        // Sorted downwards by the pair of own and mana: an own server with 300 stands before
        // others with 500 and 200. Equal ones keep the controller's order.
        std::ranges::stable_sort(
            servers_, std::greater(), [this](const msg::PlunderServer& server) { return std::pair(isOwn(server), server.mana()); });
        showServers();
        // The rows must have been filled before this, and they are added in list order so that
        // index i means servers_[i].
        for (size_t i = 0; i < servers_.size(); ++i) rows_.addBtn(*getControl<ListView>("ListView_PaiHang").item(i));
        // Only the own server is chosen beforehand, and sorting can have put it nowhere but first.
        if (!servers_.empty() && isOwn(servers_[0])) rows_.focusOn(0);
        showGoals();
        showDanSoul();
    }

private:
    bool isOwn(const msg::PlunderServer& server) const { return server.srv_id() == world_._ownSrvId; }

    // The order stays as it was when the page opened.
    void showServers() {
        getControl<ListView>("ListView_PaiHang")
            .fill(
                *row_, servers_,
                [this, place = 0](Button& row, const msg::PlunderServer& known) mutable {
                    // Fresh figures come from the controller, and a server no longer known there
                    // keeps those from the opening.
                    const msg::PlunderServer* now = world_.serverOf(known.srv_id());
                    const msg::PlunderServer& server = now ? *now : known;
                    // The count starts at 0 with each filling, so a row keeps its shade when the
                    // figures are renewed.
                    row.setNormalPicture(place++ % 2 ? "UIImages/common_list_bar_an.png" : "UIImages/common_list_bar_liang.png");
                    setText(row, "Text_qufu", GM::getSrvName(server.srv_id()));
                    setText(row, "Text_xianqi", std::to_string(server.mana()));
                    setText(row, "Text_lueduo", fmt::format("{}%", server.plus()));
                    setText(row, "Text_xiandan", std::to_string(server.dan_num()));
                },
                &msg::PlunderServer::srv_id);
    }
    void choose(int index) {
        getControl<Button>("Btn_Lueduo").setTitle(Language::get("worldServer", isOwn(servers_[static_cast<size_t>(index)]) ? kGuard : kTake));
    }

    void showGoals() {
        for (const Value& row : GetConfig("kfWorld")["attackDest"].items()) {
            // A goal without times counts as 1, which keeps the division below from meeting a
            // zero.
            const int id = row["id"].toInt(), times = row["times"].toInt(1), done = world_.goal(id);
            setText(fmt::format("Text_{}", id), row["desc"].text());
            // The bar stops at 100 but the text does not: 7 done of 5 would be 140 percent, shown
            // as a full bar beside 7/5.
            getControl<ProgressBar>(fmt::format("Bar_exp_{}", id))
                .setPercent(std::min(100.f, 100.f * static_cast<float>(done) / static_cast<float>(times)));
            setText(fmt::format("Text_exp_{}", id), fmt::format("{}/{}", done, times));
        }
    }

    void showDanSoul() {
        const auto& soul = DanSoulController::getInstance().danSoulInfo;
        const Value& look = SoulConfig::getDanSoulBaseDataByStage(soul.stage);
        Node& box = getControl("Image_Dan");
        // The icon is made anew each time, so the former one has to go or they would pile up.
        box.removeChildren();
        setText("Text_Name", look["name"].text());
        // A stage without a row shows neither level nor icon.
        setText("Text_Level", look ? fill(Language::get("arena", 35), soul.stage, soul.lev) : "");
        if (look) ItemIcon::in(box, look["itemBid"].toInt()).setCallBack([] { UIManager::loadUILayer(kDanSoul, Tag{kDanSoulTab}); });
    }

    void go() {
        if (rows_.curIndex() < 0) return;
        const msg::PlunderServer& server = servers_[static_cast<size_t>(rows_.curIndex())];
        // Keeps its own copy of the id and fetches the controller itself, because the dialog may
        // call it after go has returned. The inner reference to srvId holds, as setOut runs its
        // function before it returns.
        const auto plunder = [srvId = server.srv_id()] {
            setOut(
                [&srvId] { WorldServerController::getInstance().c12271(WorldServerController::Go, srvId, WorldServerController::findMed); });
        };
        // The own server is guarded whether or not the plunder is on. For another server the
        // plunder must be on, and outside the double time a dialog comes first and starts the way
        // from its callback.
        if (isOwn(server)) setOut([this] { world_.atHome(WorldServerController::protectMed); });
        else if (!WorldServerController::isOn(ActivityIconId::plunder)) Message::showMsg(Language::get("worldServer", kNoPlunder));
        else if (WorldServerController::isOn(ActivityIconId::plunderDouble)) plunder();
        else SysDialogNewBox::show({.msgId = kNotDouble, .callback = plunder});
    }

    static void setOut(const std::function<void()>& start) {
        UIManager::closeAllRunningUILayer();  // first: the way may begin with a question
        start();
    }

    WorldServerController& world_ = WorldServerController::getInstance();
    std::unique_ptr<Button> row_;
    std::vector<msg::PlunderServer> servers_;  // the own one first
    Tabber rows_{this, &WorldServerPlunder::choose};
};

WINDOW("worldserver.WorldServerPlunder", WorldServerPlunder)
