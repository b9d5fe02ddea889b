// What all worn equipment gives together, by its strengthening (kind 1) or by its legendary stars (kind 2), and what each piece
// has of them.
#include "controls/AttrLines.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIer.h"
#include "ctrl/items/RoleBagController.h"

namespace {

constexpr int kStars = 2;

// Adds up by attribute code: if two ids of the piece give 100 and 50 of the same code, the result
// is 150.
std::map<int, double> legendsOf(const BagItem& item) {
    std::map<int, double> sums;
    for (int id : item.chuanqi_ids)
        for (const Value& attr : EquipConfig::getEquipChuanQiAdd(id)["attr"].items())
            sums[attr["code"].toInt()] += attr["value"].toDouble();
    return sums;
}

}  // namespace

class EquipAdditionTips final : public UIer {
public:
    explicit EquipAdditionTips(const Args& args) : UIer("QiangHuaXiTong.ZhuangBeiJiaCheng") {
        setDialog();
        // Any kind other than 2 is treated as strengthening.
        const bool isStars = args.get<int>() == kStars;
        std::map<int, double> sums;
        std::vector<AttrLines::Line> pieces;
        int all = 0;
        // Every number from Weapon to Ring2 is taken as a position, so a value put between them in
        // the enum gets a line here too.
        for (int pos = GameConfig::EquipPos::Weapon; pos <= GameConfig::EquipPos::Ring2; ++pos) {
            const BagItem* worn = RoleBagController::getInstance().getEquipByPos(pos);
            // An empty position counts as 0 but keeps its line, so the player sees what is not
            // worn.
            const int own = !worn ? 0 : isStars ? worn->chuanqi_star : EquipConfig::getEquipShowStrengthenLev(*worn);
            all += own;
            pieces.push_back({GameConfig::EquipPosName(pos),
                !worn         ? "未穿戴"
                    : isStars ? fmt::format("{}星", own)
                              : fmt::format("+{}", own),
                ""});
            // Both kinds give values by attribute code, so one loop can add them across the
            // pieces: 120 and 80 of one code show as 200.
            if (worn)
                for (const auto& [code, value] : isStars ? legendsOf(*worn) : EquipConfig::getEquipStrengthenAdd(*worn))
                    sums[code] += value;
        }
        setText("Text_Title", isStars ? "星级加成" : "强化加成");
        setText("Text_Zong", fmt::format("{}：{}", isStars ? "总星级" : "总等级", all));
        AttrLines::show(getControl("Column_BuWei"), pieces);
        AttrLines::show(getControl("Column_Attr"), sums);
        // This can also appear with equipment worn, if none of it gives an attribute of the chosen
        // kind.
        getControl("Text_Wu").setVisible(sums.empty());
    }
};

WINDOW("strengthen.EquipAdditionTips", EquipAdditionTips)
