// What the role's attributes are for, in three kinds.
#include "controls/Tabber.h"
#include "core/pop/UIer.h"
#include "gui/rolenew/RoleAttr.h"

namespace {

// The first index is the kind, in the order in which the constructor adds its buttons, so both
// must change together. The codes go to RoleAttr::of, where -1 stands for the attack range instead
// of a row of the table.
const std::vector<int> kCodes[] = {
    {-1, 6, 1, 2, 7, 8}, {10, 9, 17, 18, 32, 33, 11, 12, 13, 63, 34, 35, 16, 19, 20, 21, 23}, {28, 29, 30, 31}};

}  // namespace

class RoleAttrDesc final : public UIer {
public:
    // The kind to begin with: 0 the base attributes, 1 the special ones, 2 those for points.
    explicit RoleAttrDesc(const Args& args) : UIer("JueSeXiTong.ShuXing"), row_(takeRow("Panel_BiaoXiang")) {
        addAlertBackground();
        for (const char* button : {"JiBenShuXing", "TeShuShuXing", "JiaDianShuXing"}) kinds_.addBtn(getControl(button));
        kinds_.focusOn(args.get<int>());
    }

private:
    void onAttrTypeChange(int kind) {
        // former_ is still empty the first time, when no arrow has to be hidden. Later it holds
        // the button left behind, so its arrow goes before the new one shows.
        if (former_) getControl(*former_, "JianTou").setVisible(false);
        former_ = kinds_.curBtn();
        getControl(*former_, "JianTou").setVisible(true);
        auto& list = getControl<ListView>("GunDongLieBiao");
        // Back to the top, since the kind shown before may have been scrolled down and can be much
        // longer: 17 lines against 4.
        list.jumpToPercent(0);
        list.fill(
            static_cast<int>(kCodes[kind].size()),
            [this, kind](int line) {
                const RoleAttr attr = RoleAttr::of(kCodes[kind][line]);
                // row_ was taken out of the window as a pattern; lines are copies of it, so it
                // stays unfilled for the next kind.
                auto row = row_->clone();
                setText(*row, "GongJi", attr.name);
                setText(*row, "GongJiNum", attr.value);
                setText(*row, "GongJiText", attr.desc);
                return row;
            },
            nullptr, 1, 1);
    }

    std::unique_ptr<Node> row_;
    Weak<Node> former_;
    Tabber kinds_{this, &RoleAttrDesc::onAttrTypeChange};
};

WINDOW("rolenew.RoleAttrDesc", RoleAttrDesc)
