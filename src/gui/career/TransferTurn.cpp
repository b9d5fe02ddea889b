// The pages of the career window: who the role becomes with a turn, what that brings, and what is to be done for it. Around the
// figure of the fourth turn lie its meridians.
#include <cmath>

#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/pop/Refresh.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "ctrl/role/RoleController.h"
#include "ctrl/role/TransferController.h"
#include "engine/ui/Layout.h"
#include "gui/career/CareerLook.h"

// Builds the page of one turn from shared parts: the look of the career, the nested window with
// its goals, and a seal for a finished turn. The base class takes the turn's number, and the small
// classes below merely fix it so that each page can be created by name. The fourth page adds a
// chart of meridian buttons joined by lines, which show() colours by what TransferController
// reports after career and bag events.
class TransferTurn : public UIer {
protected:
    explicit TransferTurn(int turn) : UIer("ZhuanZhiXiTong.ZhuanZhi"), turn_(turn) {
        showCareer(*this, turn);
        // The goals are a window of their own, created by name and given this turn as its
        // argument. It listens for its own events, so nothing here has to refresh it.
        getControl("Panel_MuBiao").add(UIer::create("career.TransferTarget", Args(turn)))->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
        on(EVENT_ROLE_CAREER_NAME_CHANGE, &TransferTurn::showSeal);
        showSeal();
    }
    void shownAgain() override { stamp(); }

private:
    void showSeal() {
        // Shown from the moment career_sub reaches the turn: with 2, the pages of turns 1 and 2
        // bear the seal.
        getControl("Image_YinZhang").setVisible(RoleController::getInstance().roleBaseVo.career_sub >= turn_);
        stamp();
    }
    void stamp() { TransferController::playSealAction(getControl("Image_YinZhang"), 2, .2); }

    const int turn_;
};

struct TransferOne final : TransferTurn {
    TransferOne() : TransferTurn(1) {}
};
struct TransferTwo final : TransferTurn {
    TransferTwo() : TransferTurn(2) {}
};
struct TransferThree final : TransferTurn {
    TransferThree() : TransferTurn(3) {}
};

class TransferFour final : public TransferTurn {
public:
    TransferFour() : TransferTurn(TransferController::kMeridianTurn) {
        // Must come first, since pointOf() searches the chart.
        chart_ = getControl("Panel_Zuo").add(Layout::build("ZhuanZhiXiTong.JingMai"));
        for (int id = 1; Node* point = pointOf(id); ++id) {
            setControlTouch(*point, [this, id] { UIManager::addPanel(*this, create("career.MeridianTips", Args(id))); });
            // Nothing is found for id 0, so the first line is made at id 2. Lines are thus added
            // in order and number one fewer than the points.
            if (Node* before = pointOf(id - 1)) ways_.push_back(way(*before, *point));
        }
        const Refresh refresh(*this, [this] { show(); });
        on(EVENT_NETWORK_CAREER, refresh);
        on(EVENT_ROLE_BAG_CHANGE, refresh);
        show();
    }

private:
    Button* pointOf(int id) const { return chart_->find<Button>(fmt::format("Button_JingMai{}", id)); }

    Image* way(const Node& from, const Node& to) {
        const auto middle = [](const Node& node) {
            return Vec2{node.box().x + node.size().width / 2, node.box().y + node.size().height / 2};
        };
        // From centre to centre. Centres at (10, 20) and (40, 60) give way (30, 40), so the line
        // is 50 long and is placed at (25, 40), halfway between them.
        const Vec2 begin = middle(from), way = middle(to) - begin;
        // The order of -1 puts the line behind the buttons that it joins.
        auto* line = chart_->add(std::make_unique<Image>("UIImages/common_bar_golden.png", Size{std::hypot(way.x, way.y), 6}), -1);
        line->setPosition(begin + way * .5f);
        // The factor turns the radians of atan2 into degrees; for way (30, 40) the result is about
        // -53.1.
        line->setRotation(-std::atan2(way.y, way.x) * 57.29578f);
        return line;
    }

    void show() {
        const TransferController& transfer = TransferController::getInstance();
        const int next = transfer.getCurActMeridianId();
        for (int id = 1; Button* point = pointOf(id); ++id) {
            const bool isActive = transfer.meridianIds.contains(id);
            point->setGrey(!isActive);
            getControl<Label>(*point, "Text_Name").setTextColor(isActive ? GameConfig::YEYYLOW : GameConfig::WHITE);
            GM::updateRedPoint(point, id == next && transfer.meridianRed);
            // The line that leads to a meridian takes its colour: the one from 1 to 2 is entry 0
            // and lights up when 2 is open.
            if (id > 1) ways_[static_cast<size_t>(id) - 2]->setGrey(!isActive);
        }
    }

    // Not owned here: the chart belongs to the panel it was added to, and the lines below belong
    // to the chart.
    Node* chart_;
    std::vector<Image*> ways_;  // from each meridian to the next
};

WINDOW("career.TransferOne", TransferOne)
WINDOW("career.TransferTwo", TransferTwo)
WINDOW("career.TransferThree", TransferThree)
WINDOW("career.TransferFour", TransferFour)
