// The own combat power beside another player's, system by system, and where to catch up.
#include "core/config/Hooks.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/ResPathManager.h"
#include "ctrl/RoleController.h"
#include "role.pb.h"

namespace {

int64_t powerOf(const google::protobuf::RepeatedPtrField<msg::PowerPart>& list, int id) {
    const auto part = std::ranges::find(list, id, &msg::PowerPart::id);
    return part == list.end() ? 0 : part->val();
}

}  // namespace

class ComparePower final : public UIer {
public:
    explicit ComparePower(const Args& args) : UIer("LiaoTianXiTong.ZhanLIDuiBi"), row_(takeRow("Panel_Line1")) {
        addAlertBackground();
        setControlTouch("ButtonClose", &ComparePower::close);
        const auto other = args.get<msg::PlayerInfo>();
        const RoleController& role = RoleController::getInstance();
        const RoleBaseVo& own = role.roleBaseVo;
        showPlayer("Panel_Mine", own.name, role.roleInfoVo.power, {.career = own.career, .face_id = own.face_id, .rid = own.rid, .srv_id = own.srv_id});
        showPlayer("Panel_Player", other.name(), other.power(), {.career = other.career(), .face_id = other.face_id(), .rid = other.rid(), .srv_id = other.srv_id()});

        int64_t ownRest = role.roleInfoVo.power, otherRest = other.power();
        for (const Value& system : GetConfig("sns")["sysCompare"].items()) {
            if (!Hooks::isFunctionOpenById(system["openId"].toInt())) continue;
            const int64_t mine = powerOf(other.self_power_list(), system["id"].toInt()), theirs = powerOf(other.helf_power_list(), system["id"].toInt());
            ownRest -= mine;
            otherRest -= theirs;
            Node& row = addRow(system["name"].text(), mine, theirs);
            getControl(row, "Image_Up").setVisible(theirs < mine);
            getControl(row, "Image_Down").setVisible(mine < theirs);
            const Value& link = system["link"];
            getControl(row, "Button_TiSheng").setVisible(mine < theirs && GameLinkUtil::leadsAnywhere(link));
            setControlTouch(getControl(row, "Button_TiSheng"), [link] { GameLinkUtil::link(link); });
        }
        Node& rest = addRow("其它", ownRest, otherRest);
        for (const char* mark : {"Image_Up", "Image_Down", "Button_TiSheng"}) getControl(rest, mark).setVisible(false);
    }

private:
    void showPlayer(std::string_view panel, const std::string& name, int64_t power, RoleHead head) {
        Node& place = getControl(panel);
        setText(place, "Text_Name", name);
        setText(place, "FntFightNum", std::to_string(power));
        head.imageHead = &getControl<Image>(place, "Image_Head");
        ResPathManager::getRoleHead(head);
    }
    Node& addRow(const std::string& name, int64_t mine, int64_t theirs) {
        Node& row = *getControl<ListView>("ListView_ShuXing").push(row_->clone());
        setText(row, "Text_ShuXing", name);
        setText(row, "Text_MineNum", std::to_string(mine));
        setText(row, "Text_PlayerNum", std::to_string(theirs));
        return row;
    }
    std::unique_ptr<Node> row_;
};

WINDOW("playerinfo.ComparePower", ComparePower)
