// The own combat power beside another player's, system by system, and where to catch up.
#include "core/config/Hooks.h"
#include "core/pop/GameLinkUtil.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "core/system/ResPathManager.h"
#include "ctrl/role/RoleController.h"
#include "role.pb.h"

namespace {

// Compares the own power with another player's, one row for each open system and a last row for
// what remains. Everything is built once in the constructor: the heads and totals of the own side
// come from RoleController, those of the other from the message in args. The message carries both
// breakdowns, self_power_list for the own side and helf_power_list for the other. A system that is
// absent from a list counts as 0.
int64_t powerOf(const google::protobuf::RepeatedPtrField<msg::PowerPart>& list, int id) {
    const auto part = std::ranges::find(list, id, &msg::PowerPart::id);
    return part == list.end() ? 0 : part->val();
}

}  // namespace

class ComparePower final : public UIer {
public:
    explicit ComparePower(const Args& args) : UIer("LiaoTianXiTong.ZhanLIDuiBi") {
        addAlertBackground();
        const auto other = args.get<msg::PlayerInfo>();
        const RoleController& role = RoleController::getInstance();
        const RoleBaseVo& own = role.roleBaseVo;
        showPlayer("Panel_Mine", own.name, role.roleInfoVo.power,
            {.career = own.career, .face_id = own.face_id, .rid = own.rid, .srv_id = own.srv_id});
        showPlayer("Panel_Player", other.name(), other.power(),
            {.career = other.career(), .face_id = other.face_id(), .rid = other.rid(), .srv_id = other.srv_id()});

        std::vector<Line> lines;
        // Starts with both totals, from which the loop takes each listed system: a total of 1000
        // with systems of 300 and 200 leaves 500.
        Line rest{"其它", role.roleInfoVo.power, other.power()};
        for (const Value& system : GetConfig("sns")["sysCompare"].items()) {
            // Skipping comes before the subtraction, so the power of a system that is not open
            // stays in the remaining row.
            if (!Hooks::isFunctionOpenById(system["openId"].toInt())) continue;
            const int id = system["id"].toInt();
            // The reference is used only within this pass, since the next emplace_back may move
            // the vector's elements.
            const Line& line = lines.emplace_back(
                system["name"].text(), powerOf(other.self_power_list(), id), powerOf(other.helf_power_list(), id), &system["link"]);
            rest.mine -= line.mine;
            rest.theirs -= line.theirs;
        }
        lines.push_back(rest);
        getControl<ListView>("ListView_ShuXing").fill(*takeRow("Panel_Line1"), lines, [this](Node& row, const Line& line) {
            setText(row, "Text_ShuXing", line.name);
            setText(row, "Text_MineNum", std::to_string(line.mine));
            setText(row, "Text_PlayerNum", std::to_string(line.theirs));
            // Equal powers show neither arrow. With 120 against 100 the up arrow is shown; with
            // 100 against 120 the down arrow, and the button too if the link leads somewhere. The
            // remaining row has no link and shows none of the three.
            getControl(row, "Image_Up").setVisible(line.link && line.theirs < line.mine);
            getControl(row, "Image_Down").setVisible(line.link && line.mine < line.theirs);
            getControl(row, "Button_TiSheng").setVisible(line.link && line.mine < line.theirs && GameLinkUtil::leadsAnywhere(*line.link));
            // The handler copies the link, because it runs long after the local list of lines is
            // gone.
            if (line.link) setControlTouch(getControl(row, "Button_TiSheng"), [link = *line.link] { GameLinkUtil::link(link); });
        });
    }

private:
    struct Line {
        std::string name;
        int64_t mine, theirs;
        const Value* link = nullptr;  // to where that system grows; what has no name has none
    };
    // The head comes by value, because the image to draw into is known only once the panel is
    // found.
    void showPlayer(std::string_view panel, const std::string& name, int64_t power, RoleHead head) {
        Node& place = getControl(panel);
        setText(place, "Text_Name", name);
        setText(place, "FntFightNum", std::to_string(power));
        head.imageHead = &getControl<Image>(place, "Image_Head");
        ResPathManager::getRoleHead(head);
    }
};

WINDOW("playerinfo.ComparePower", ComparePower)
