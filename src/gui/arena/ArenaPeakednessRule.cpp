// UI id 532: the rules of the peak arena, as they are on this server or between servers.
#include "core/pop/UIer.h"
#include "ctrl/contests/PeakednessController.h"

class ArenaPeakednessRule final : public UIer {
public:
    ArenaPeakednessRule() : UIer("DianFengJingJi.GuiZe") {
        setDialog();
        auto& list = getControl<ListView>("ListView");
        auto text = std::make_unique<RichText>();
        text->setWidth(list.size().width);
        text->setLineSpace(8);
        text->setText(PeakednessController::kContest
                          .rows("confData")[PeakednessController::getInstance().isCrossServer() ? "tips_kuafu" : "tips_danfu"]
                          .text());
        list.push(std::move(text));
    }
};

WINDOW("arena.ArenaPeakednessRule", ArenaPeakednessRule)
