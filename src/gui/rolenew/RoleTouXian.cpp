// The ladder of rank titles, and the way to its next step.
#include <ranges>

#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "core/config/TitleConfig.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"
#include "core/system/PublicFunction.h"
#include "core/system/ResPathManager.h"
#include "ctrl/items/RoleBagController.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TitleController.h"
#include "role.pb.h"

namespace {

// Draws the ladder of titles, the present title beside the next one, and what that next step
// needs. Everything is drawn from now_, a copy of the title that the events keep up to date, and
// show() redraws all of it. The button sends c12810 through ask_, and s12810 tells ask_ that the
// answer has come. A change of title also opens the celebration on top.
constexpr int kUi = 367;

}  // namespace

class RoleTouXian final : public UIer {
public:
    RoleTouXian() : UIer("JueSeXiTong.TouXian"), row_(takeRow("Panel_Hang")) {
        setControlTouch("Button_JinSheng", [this] { ask_([] { TitleController::getInstance().c12810(); }); });
        on([this](const msg::s12810&) { ask_.answered(); });
        const Refresh refresh(*this, [this] { show(); });
        on(EVENT_ROLE_INFO_CHANGE, refresh);
        on(EVENT_ROLE_BAG_CHANGE, refresh);
        // now_ is a copy, so it has to be read again here before the redraw, or the window would
        // keep showing the old title.
        on(EVENT_ROLE_INIT, [this, refresh] {
            now_ = TitleController::getTouxian();
            refresh();
        });
        // The title comes with the event and is stored before the refresh, so the window does not
        // depend on the controller having it already.
        on(EVENT_ROLE_TOUXIAN_CHANGE, [this, refresh](int touxian) {
            now_ = touxian;
            refresh();
            UIManager::addTipLayer(UIer::create("rolenew.RoleTouXianShow", Args(touxian)));
        });
        show();
        // Must follow show(), which fills the list. Title 5 gives 3; titles 0 to 2 give 0, because
        // a negative number would turn into a huge size_t.
        getControl<ListView>("ListView_TouXian").jumpToItem(static_cast<size_t>(std::max(now_ - 2, 0)));
    }

private:
    void show() {
        showLadder();
        // The sum is made in 64 bits so that it cannot overflow an int. A title without a row
        // tests false, and that is how the first and the last step are told below.
        const Value &now = TitleConfig::getTouxian(now_), &next = TitleConfig::getTouxian(int64_t{now_} + 1);
        getControl("Column_Now").setVisible(static_cast<bool>(now));
        getControl<Image>("Image_Now").setPicture(ResPathManager::getTouXianIcon(now_));
        for (const char* name : {"Column_Next", "Image_JianTou", "Text_TiaoJian", "Column_TiaoJian", "Button_JinSheng"})
            getControl(name).setVisible(static_cast<bool>(next));
        // Overrides the loop above: the arrow needs a title on both sides, so it stays hidden for
        // a role that has none yet.
        getControl("Image_JianTou").setVisible(now && next);
        getControl("Text_ZuiGao").setVisible(!next);
        AttrLines::show(getControl("Column_Attr"), now["attr"], next["attr"]);
        // At the top there is no next row, so the power, cost and red dot below are skipped; their
        // controls were dealt with above.
        if (!next) return;

        getControl<Image>("Image_Next").setPicture(ResPathManager::getTouXianIcon(now_ + 1));
        const int64_t power = role_.roleInfoVo.power, needed = next["powerMin"].toInt64();
        getControl<RichText>("Text_ZhanLi")
            .setText(fmt::format(
                "战力  <font color='{}'>{}</font>/{}", power < needed ? "#FF6E55" : "#7CE8B4", getShortNum(power), getShortNum(needed)));
        const Value& cost = next["costItem"].at(0);
        getControl("Slot_XiaoHao").setVisible(static_cast<bool>(cost));
        // A step without a cost item reads as 0 and gets no icon. Otherwise the icon's limit pairs
        // the number held with the number needed.
        if (const int bid = cost.at(0).toInt())
            ItemIcon::in(getControl("Slot_XiaoHao"), bid,
                {.Limit = {{RoleBagController::getInstance().getBagItemNumByBid(bid), cost.at(1).toInt64()}}})
                .setItemTipEx(kUi);
        GM::updateRedPoint(&getControl("Button_JinSheng"), TitleController::getInstance().getTouxianRedPoint(now_));
    }

    void showLadder() {
        // Titles count from 1 without a gap: the ladder ends at the first number that has no row.
        const auto all = std::views::iota(1) |
            std::views::take_while([](int touxian) { return static_cast<bool>(TitleConfig::getTouxian(touxian)); });
        getControl<ListView>("ListView_TouXian").fill(*row_, all, [this](Node& row, int touxian) {
            getControl<Image>(row, "Image_TouXian").setPicture(ResPathManager::getTouXianIcon(touxian));
            setText(row, "Text_ZhanLi", "战力 " + getShortNum(TitleConfig::getTouxian(touxian)["powerMin"].toInt64()));
            // With now_ at 5, title 5 is marked as current, 4 as passed, and 6 gets no text.
            setText(row, "Text_ZhuangTai", touxian == now_ ? "当前" : touxian < now_ ? "已晋升" : "");
        });
    }

    RoleController& role_ = RoleController::getInstance();
    std::unique_ptr<Node> row_;
    int now_ = TitleController::getTouxian();
    const AskOnce ask_{*this};
};

WINDOW("rolenew.RoleTouXian", RoleTouXian)
