// Base of the side panels that list who is on a boss map, and when the slain ones return. A tap on a row leads there. `show` gives
// the lines of the map that the role is on.
#pragma once

#include "controls/Countdown.h"
#include "core/pop/UIer.h"
#include "core/system/GlobalManager.h"

class BossSideList : public UIer {
protected:
    // back: it returns then, or more of a kind do.
    struct Line {
        std::string name;
        int64_t back = 0;
        std::function<void()> go = {};
        bool isBoss = true;
    };

    BossSideList() : UIer("DaBaoXiTong.BossLieBiao"), list_(getControl<ListView>("ListView1")), row_(takeRow("Panel_boss")) {}

    virtual void show() = 0;
    void shownAgain() override {  // it may be another map
        list_.clear();
        show();
    }
    void showLines(const std::vector<Line>& lines) {
        list_.fill(*row_, lines, [this](Node& row, const Line& line) {
            setText(row, "Text_name", line.name);
            Node& isBack = getControl(row, "Text_shuaxin");
            auto& time = getControl<Label>(row, "TextBMF_daojishi");
            const bool isThere = line.back <= GM::getCurServerTime();
            isBack.setVisible(isThere && line.isBoss);
            if (isThere) Countdown::hide(time);
            else Countdown::show(time, line.back, [&isBack, isBoss = line.isBoss] { isBack.setVisible(isBoss); });
            setControlTouch(row, [this, &row, go = line.go] {
                for (Node* one : list_.items()) getControl(*one, "chooseEffect").setVisible(one == &row);
                go();
            });
        });
    }

private:
    ListView& list_;
    std::unique_ptr<Node> row_;
};
