// Spends attribute points.
#include <numeric>

#include "controls/CountPicker.h"
#include "core/message/Message.h"
#include "core/pop/AskOnce.h"
#include "core/pop/UIer.h"
#include "core/system/GetConfig.h"
#include "gui/rolenew/RoleAttr.h"
#include "role.pb.h"

// Spreads the role's free points over four attributes and sends the result with c10242. Each
// change of a picker runs limit, which shares the remaining points out as new upper bounds. A
// recommendation can fill the pickers from the career's config row, and spending sends only the
// lines that got points. New point info from the server sets all pickers back to 0.
class RoleAddPoint final : public UIer {
public:
    RoleAddPoint() : UIer("JueSeXiTong.JiaDian") {
        for (int code : {28, 29, 30, 31}) {
            // The size before the push gives the row's number, so code 28 gets Panel_Hang1 and
            // code 31 gets Panel_Hang4.
            Node& row = getControl(fmt::format("Panel_Hang{}", lines_.size() + 1));
            lines_.push_back({code, &row, std::make_unique<CountPicker>(getControl(row, "Picker"), [this] { limit(); })});
        }
        setControlTouch("Button_TuiJian", &RoleAddPoint::recommend);
        setControlTouch("Button_QueDing", &RoleAddPoint::spend);
        on([this](const msg::s10242&) { ask_.answered(); });
        on(EVENT_ROLE_ADDPOINT_INFO, &RoleAddPoint::show);
        on(EVENT_ROLE_INFO_CHANGE, &RoleAddPoint::showValues);
        show();
    }

private:
    struct Line {
        int code;
        Node* row;
        std::unique_ptr<CountPicker> points;
    };

    int chosen() const {
        return std::accumulate(lines_.begin(), lines_.end(), 0, [](int sum, const Line& line) { return sum + line.points->value(); });
    }

    void show() {  // the server's word: what was chosen here is over
        // The ranges are shut here and opened again by limit(), which therefore has to come last.
        for (Line& line : lines_) line.points->setRange(0, 0);
        showValues();
        limit();
    }
    void showValues() {
        for (const Line& line : lines_) {
            const RoleAttr attr = RoleAttr::of(line.code);
            setText(*line.row, "Text_Name", attr.name);
            setText(*line.row, "Text_Value", attr.value);
            setText(*line.row, "Text_Desc", attr.desc);
        }
    }
    void limit() {
        const int left = role_.leftRolePoint - chosen();
        // Each picker may keep its value and take all that is left, so the sum cannot pass the
        // free points. With 10 free and 3 and 2 chosen, 5 are left: the bounds are 8, 7, 5 and 5.
        for (Line& line : lines_) line.points->setRange(0, line.points->value() + left);
        setText("Text_DianShu", std::to_string(left));
        getControl<Button>("Button_TuiJian").setGrey(role_.leftRolePoint <= 0);
        getControl<Button>("Button_QueDing").setGrey(chosen() == 0);
    }

    // Shares all free points as the career's row says, what is left over going to its first attributes.
    void recommend() {
        const Value& shares = GetConfig("rolePoint")["recommend"][role_.roleBaseVo.career];
        const auto shareOf = [&](const Line& line) { return std::clamp(shares[line.code].toInt(), 0, 100); };
        const int64_t free = std::max(role_.leftRolePoint, 0);
        int whole = 0;
        for (const Line& line : lines_) whole += shareOf(line);
        // Without any share there is nothing to divide by, and the loop that hands out the rest
        // would never end.
        if (whole <= 0) return;
        std::vector<int> points;
        int64_t left = free;  // fewer than there are lines, in the end
        // Each share is rounded down, in 64 bits. Seven points at shares 2, 1, 1 and 0 give 3, 1,
        // 1 and 0, with 2 left.
        for (const Line& line : lines_) left -= points.emplace_back(static_cast<int>(free * shareOf(line) / whole));
        // The rest goes round one by one, passing over lines without a share: the example ends as
        // 4, 2, 1 and 0.
        for (size_t i = 0; left > 0; i = (i + 1) % lines_.size())
            if (shareOf(lines_[i])) ++points[i], --left;
        for (size_t i = 0; i < lines_.size(); ++i) {
            // The range is opened to all points before the value is set, since the old bound may
            // be lower; limit() narrows it afterwards.
            lines_[i].points->setRange(0, role_.leftRolePoint);
            lines_[i].points->setValue(points[i]);
        }
        limit();
    }

    void spend() {
        if (ask_.isWaiting()) return;  // nothing is chosen by then: it would be told to choose
        std::vector<KeyVal> list;
        for (const Line& line : lines_)
            if (line.points->value()) list.push_back({line.code, line.points->value()});
        if (list.empty()) return Message::showMsg("请先分配属性点");
        ask_([&] { role_.c10242(list, *this, [] { Message::showMsg("加点成功"); }); });
    }

    RoleController& role_ = RoleController::getInstance();
    std::vector<Line> lines_;
    const AskOnce ask_{*this};
};

WINDOW("rolenew.RoleAddPoint", RoleAddPoint)
