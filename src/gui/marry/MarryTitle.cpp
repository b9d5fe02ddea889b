// The titles that a couple earns together.
#include "core/config/MarryConfig.h"
#include "core/figure/TitleItem.h"
#include "core/pop/AskOnce.h"
#include "core/pop/BaseWindow.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/social/MarryController.h"
#include "engine/base/Format.h"

// Lists the titles from the marriage config, one row each, with the couple's progress and a button
// to claim. The heart lock, friend list and red tips events all lead back to show(), which fills
// the list anew from titleState(), so a row keeps no state of its own. A claim goes out through
// ask_; its answer s13081 only tells ask_ that it was answered, and the row changes when show()
// next runs.
class MarryTitle final : public UIer {
public:
    MarryTitle() : UIer("JieHunXiTong.XianLvChengHao"), row_(takeRow("Image_Xiang")) {
        setControlTouch("ButtonClose", [this] { host<BaseWindow>()->close(); });
        setControlTouch("Btn_JiaCheng", [] { UIManager::addTipLayer(create("DungRuleTips", Args(kRules))); });
        for (const auto event : {EVENT_MARRY_HEARTLOCK_UPDATE, EVENT_FRIEND_LIST_UPDATE}) on(event, refresh_);
        on(EVENT_MAINUI_RED_TIPS, refresh_);  // after whatever counts for a title
        on([this](const msg::s13081&) { ask_.answered(); });
        show();
    }

private:
    static constexpr int kRules = 24305;

    void show() {
        getControl<ListView>("ListView_libao").fill(*row_, MarryConfig::getTitles().items(), [this](Node& row, const Value& title) {
            const MarryController::TitleState state = marriage_.titleState(title);
            const std::string& baby = MarryConfig::getBabyDataByBid(title["baby"].toInt())["name"].text();
            TitleItem::in(getControl(row, "Panel_chenghao"), title["bid"].toInt());
            setText(row, "Text_tongxinsuo", fmt::format("{}/{}", state.lock, title["heart_locket_lev"].toInt()));
            setText(row, "Text_qinmidu", fmt::format("{}/{}", state.intimacy, title["intimacy"].toInt()));
            // Where the config gives no name for the title's baby, this row is hidden, so the text
            // set next is not seen.
            getControl(row, "Row_2").setVisible(!baby.empty());
            // hasBaby turns into 0 or 1, so the text ends in 0/1 or 1/1.
            setText(row, "Text_xianwa", fmt::format("{}{}/1", baby, int{state.hasBaby}));
            control<ProgressBar>(row, "Bar_exp").setPercent(static_cast<float>(state.percent));
            setText(row, "Text_Count", fmt::format("{}%", state.percent));
            auto& claim = control<Button>(row, "Button_BianQiang");
            // A taken title swaps this button for the image below; one that is neither taken nor
            // due keeps it, grey and without a red point.
            claim.setVisible(!state.isTaken);
            claim.setGrey(!state.isDue);
            GM::updateRedPoint(&claim, state.isDue);
            getControl(row, "Image_Yiwancheng").setVisible(state.isTaken);
            // The bid is copied because title is a reference for the time of the fill, while the
            // tap comes later.
            setControlTouch(claim, [this, bid = title["bid"].toInt()] { ask_([&] { marriage_.c13081(bid); }); });
        });
    }

    MarryController& marriage_ = MarryController::getInstance();
    const std::unique_ptr<Node> row_;
    const AskOnce ask_{*this};
    const Refresh refresh_{*this, [this] { show(); }};
};

WINDOW("marry.MarryTitle", MarryTitle)
