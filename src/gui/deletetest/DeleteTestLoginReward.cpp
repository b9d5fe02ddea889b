// The rewards of the closed test for logins on several days: each is shown, and claimed where that can be done here.
#include <algorithm>

#include "controls/Goals.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/figure/TitleItem.h"
#include "core/pop/MainUI.h"
#include "core/pop/Refresh.h"
#include "core/system/DrawObject.h"
#include "core/system/GetConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/DeleteTestController.h"
#include "engine/base/Format.h"

class DeleteTestLoginReward final : public UIer {
public:
    explicit DeleteTestLoginReward(const Args& args) : UIer("ShanCe.DengLuHuoDong") {
        setControlTouch("ButtonClose", &DeleteTestLoginReward::close);
        for (int i = 1; i <= static_cast<int>(test_.rewards().size()); ++i) days_.addBtn(dayButton(i));
        days_.focusOn(args.tag().first() == kMount ? kMount - 1 : nextReward());
        const Refresh refresh(*this, [this] { showState(); });
        on(EVENT_DEL_TEST_LOGIN_GET, refresh);
        on(EVENT_MAINUI_RED_TIPS, [refresh](const MainUIRedTips& tips) { if (tips.id == kLoginTip) refresh(); });       // also after midnight
    }

private:
    static constexpr int kMount = 3, kLoginTip = 181;

    Button& dayButton(int number) { return getControl<Button>(fmt::format("Button_{}", number)); }
    bool isReached(const Value& reward) const { return reward["day"].toInt() <= test_.day; }

    // The first one that can be claimed or is still to come, else the last.
    int nextReward() const {
        const auto& all = test_.rewards();
        const auto next = std::ranges::find_if(all, [this](const Value& one) { return test_.isDue(one) || !isReached(one); });
        return static_cast<int>(std::min(next, all.end() - 1) - all.begin());
    }

    void showDay(int index) {
        for (int i = 1; i <= static_cast<int>(test_.rewards().size()); ++i) getControl(fmt::format("Panel_{}", i)).setVisible(i == index + 1);
        const Value& reward = test_.rewards().at(static_cast<size_t>(index));
        Node& stage = getControl("Panel_Show");
        stage.removeChildren();
        addFigure(stage, reward["day"].toInt(), reward["res"].at(0).toInt());
        setText("Text_13", reward["text"].text());
        setText("Text_Tips", Language::get("deleteTest", reward["type"].toInt()));
        showState();
    }

    static void addFigure(Node& stage, int day, int id) {
        enum { Wing = 2, Title = 3 };                        // by their days; a mount on any other
        const auto add = [&stage](int kind, DrawObjectType part, int resId, float scale, Vec2 shift) {
            auto* figure = stage.add(DrawObject::create(kind));
            figure->set(part, resId);
            figure->setScale(scale);
            figure->bind({.shift = shift});
        };
        if (day == Wing) {
            constexpr int kLarge = 200;                      // the large model of a wing, from its set on
            if (const Value& wing = GetConfig("wing")["wingData"][id]) add(GameConfig::ObjectType::WING, DrawObjectType::WING, wing["resId"].toInt() + kLarge, 0.8f, {});
        } else if (day == Title) {
            TitleItem::in(stage, id);
            for (const auto& title : stage.children()) title->setScale(1.5f), title->bind({.shift = {0, -20}});
        } else if (const Value& mount = GetConfig("mount")["mountData"][id]) {
            const int shown = mount["showResId"].toInt();
            add(GameConfig::ObjectType::MOUNT, DrawObjectType::CLOTH, shown ? shown : mount["resId"].toInt(), static_cast<float>(mount["showZoom"].toDouble()), {-50, 20});
        }
    }

    void showState() {
        const auto& all = test_.rewards();
        for (size_t i = 0; i < all.size(); ++i) GM::updateRedPoint(&dayButton(static_cast<int>(i) + 1), test_.isDue(all[i]));
        const Value& reward = all.at(static_cast<size_t>(days_.curIndex()));
        const int day = reward["day"].toInt();
        setText("Text_DaoJiShi", isReached(reward) ? "" : fill(Language::get("deleteTest", 3), day - test_.day));
        auto& claim = getControl<Button>("Button_LingQu");
        claim.setVisible(isReached(reward) && test_.isClaimedHere(reward));
        showClaimButton(claim, {.num = day, .state = goalState(true, test_.dayGet.contains(day))}, {.claim = [this](int ofDay) { test_.c14138(ofDay); }});
    }

    DeleteTestController& test_ = DeleteTestController::getInstance();
    Tabber days_{this, &DeleteTestLoginReward::showDay};
};

WINDOW("deletetest.DeleteTestLoginReward", DeleteTestLoginReward)
