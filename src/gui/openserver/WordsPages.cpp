// Words that drop in the wilds, exchanged for rewards: after the server's opening and after a merge.
#include "chat.pb.h"
#include "controls/RewardIcons.h"
#include "core/pop/AskOnce.h"
#include "core/pop/Refresh.h"
#include "core/system/Language.h"
#include "ctrl/events/MergeServerController.h"
#include "ctrl/events/OpenServerController.h"
#include "ctrl/items/RoleBagController.h"
#include "gui/activity/ActivityPage.h"

// Each offer becomes a row with the words it needs, the reward, the exchanges left and a button.
// The offers and the counts of what was bought live in a CollectWords of the controller; the page
// keeps no copy and redraws the list when that object or the bag changes. An exchange goes out
// through ask_, and either its answer or an error message ends the wait. The two pages below only
// choose the layout, the CollectWords and the days shown.
class WordsPage : public ActivityPage {
protected:
    WordsPage(std::string_view layout, CollectWords& words) : ActivityPage(layout, 0), words_(words), row_(takeRow("Panel_Hang")) {
        const Refresh refresh(*this, [this] { show(); });
        for (const auto event : {words.changed, EVENT_ROLE_BAG_CHANGE}) on(event, refresh);
        on([this](const msg::s13651&) { ask_.answered(); });
        on([this](const msg::s11000&) { ask_.answered(); });  // why not
        show();
    }

private:
    void show() {
        getControl<ListView>("ListView_LieBiao")
            .fill(
                *row_, words_.offers().items(),
                [this](Node& row, const Value& offer) {
                    const auto needed = Reward::list(offer["needItem"]);
                    // The layout decides how many words fit: the loop ends at the first Row_Dui it
                    // lacks. With 4 words needed and 6 places, the last two places are hidden.
                    for (size_t i = 0; Node* word = row.find(fmt::format("Row_Dui{}", i + 1)); ++i) {
                        word->setVisible(i < needed.size());
                        if (i >= needed.size()) continue;
                        const int64_t held = RoleBagController::getInstance().getBagItemNumByBid(needed[i].bid);
                        ItemIcon::in(getControl(*word, "Image_Dui"), needed[i].bid, {.Limit = {{held, needed[i].num}}}).setItemTipEx(0);
                        // The sign joins a word to the next, so the last word has none.
                        getControl(*word, "Text_Jia").setVisible(i + 1 < needed.size());
                    }
                    RewardIcons::in(getControl(row, "Image_Huan1"), Reward::of(offer["item"]), 0);
                    const int id = offer["id"].toInt(), limit = offer["limitNum"].toInt();
                    // A limit of 0 means no limit and shows a text in place of a number. Otherwise
                    // 5 allowed and 3 bought leave 2, and the count never falls below 0.
                    setText(row, "Text_ShuLiang",
                        limit ? std::to_string(std::max(limit - words_.buyNum(id), 0)) : Language::get("openServer", 2));
                    auto& button = getControl<Button>(row, "Button_DuiHuan");
                    button.setEnabled(CollectWords::isHeld(offer));
                    // The callback keeps a copy of the id, for it runs long after this row was
                    // filled and the reference to the offer is gone.
                    setControlTouch(button, [this, id] { ask_([this, id] { words_.c13651(id); }); });
                },
                [](const Value& offer) { return offer["id"].toInt(); });
    }

    // Only a reference: the object belongs to the controller and has to outlive the page.
    CollectWords& words_;
    const std::unique_ptr<Node> row_;
    const AskOnce ask_{*this};
};

struct OpenCollectWord final : WordsPage {
    OpenCollectWord() : WordsPage("KaiFuKuangHuan.JiZiHuoDong", OpenServerController::getInstance().words) {
        constexpr int kId = GameConfig::openServerID::openCollectWord;
        // Unlike the merge page, this one also hands over the time of the activity.
        showDays([] { return OpenServerController::getInstance().daysLeft(kId); },
            [] { return OpenServerController::getInstance().getOpenActivityTime(kId); });
    }
};

struct MergeServerCollectWord final : WordsPage {
    MergeServerCollectWord() : WordsPage("HeFuHuoDong.JiZiHuoDong", MergeServerController::getInstance().words) {
        showDays([] { return MergeServerController::getInstance().daysLeft(GameConfig::MergeServerID::collectWord); });
    }
};

WINDOW("openserver.OpenCollectWord", OpenCollectWord)
WINDOW("mergeServer.MergeServerCollectWord", MergeServerCollectWord)
