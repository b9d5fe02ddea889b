// The server list: the one played on last, and all in groups of ten.
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/patch/ServerInfo.h"
#include "core/pop/UIer.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"
#include "engine/host/UserDefault.h"

namespace {

// Shows the servers in a grid under one tab for the server played on last and further tabs of ten
// servers each, and hands the choice back through a callback. A server is known by its place in
// ServerInfo::all_srvs, counted from 1, and showGroup, showServer and choose pass this number
// along. Both a touched cell and the close button end in choose, so the caller hears of the
// closing too.
constexpr int kGroup = 10;

// "RoleInfo" is what the game has kept of the last role: career, level and more, separated by commas.
std::string lastRole(const ServerInfo::Server& server) {
    // The game keeps RoleInfo for one server, the one stored as ChooseServerID, so a cell of
    // another server gets an empty text. Two fields must be there, as numbers 0 and 1 are read
    // below.
    const std::vector<std::string> info = splitText(UserDefault::get("RoleInfo"), ',');
    if (server.srv_id != UserDefault::get("ChooseServerID") || info.size() < 2) return "";
    const auto number = [&info](size_t at) { return static_cast<int>(parseWhole(info[at], 0)); };
    return GameConfig::CareerName(number(0)) + "  " + RoleController::getTextLev(number(1), true);
}

}  // namespace

class ChooseServer final : public UIer {
public:
    explicit ChooseServer(const Args& args)
        : UIer("DengLuXiTong.XuanFu"),
          current_(args.get<int>()),
          chosen_(args.get<std::function<void(int)>>(1)),
          serverCell_(getControl("CellServer").detach()) {
        addAlertBackground();
        // The count goes on over hidden servers, so that the stored numbers still fit all_srvs:
        // with the second of three hidden, shown_ holds 1 and 3.
        for (int i = 1; const ServerInfo::Server& server : ServerInfo::all_srvs) {
            if (server.status != GameConfig::ServerStatus::Hide) shown_.push_back(i);
            ++i;
        }
        setControlTouch("ButtonClose", [this] { choose(current_); });
        std::vector<std::string> groups{"上次登录"};
        const int count = static_cast<int>(shown_.size());
        // The titles count the visible servers, not their numbers in all_srvs: 23 of them give 1 -
        // 10, 11 - 20 and 21 - 23.
        for (int first = 0; first < count; first += kGroup)
            groups.push_back(::fill("%d - %d 区", first + 1, std::min(first + kGroup, count)));
        getControl<ListView>("ListGroups").fill(*takeRow<Button>("ButtonGroup"), groups, [this](Button& button, const std::string& title) {
            button.setTitle(title);
            groups_.addBtn(button);
        });
        groups_.focusOn(0);
    }

private:
    void showGroup(int group) {
        getControl("GridServers").removeChildren();
        // Group 0 is the tab of the last server. It goes by current_ and not by shown_, so that
        // server appears even when it is hidden.
        if (group == 0) return showServer(current_);
        // Group 2 takes the places 10 to 19 of shown_; a last group that is not full ends with the
        // list.
        for (size_t i = static_cast<size_t>(group - 1) * kGroup; i < shown_.size() && i < static_cast<size_t>(group) * kGroup; ++i)
            showServer(shown_[i]);
    }

    void showServer(int index) {
        if (index < 1 || index > static_cast<int>(ServerInfo::all_srvs.size())) return;
        const ServerInfo::Server& server = ServerInfo::all_srvs[index - 1];
        auto cell = serverCell_->clone();
        const bool normal = server.status == GameConfig::ServerStatus::Normal;
        getControl<Image>(*cell, "Image_Zhuangtai")
            .setPicture(normal ? "UIImages/chuangjianjuese_icon_lvdian.png" : "UIImages/chuangjianjuese_icon_huidian.png");
        getControl<Label>(*cell, "Text_Server").setText(server.srv_name);
        getControl<Label>(*cell, "Text_Role").setText(lastRole(server));
        getControl<Label>(*cell, "Text_Role").setVisible(!lastRole(server).empty());
        setControlTouch(*cell, [this, index] { choose(index); });
        getControl("GridServers").add(std::move(cell));
    }

    void choose(int index) {
        removeUI();
        if (chosen_) chosen_(index);
    }

    int current_;
    std::function<void(int)> chosen_;
    std::vector<int> shown_;  // indexes of the servers that are not hidden
    std::unique_ptr<Node> serverCell_;
    Tabber groups_{this, &ChooseServer::showGroup};
};

WINDOW("login.ChooseServer", ChooseServer)
