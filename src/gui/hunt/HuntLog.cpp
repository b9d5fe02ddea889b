// The records of a treasure hunt: what everybody won, and the own role.
#include "controls/Tabber.h"
#include "core/network/Neter.h"
#include "core/pop/UIer.h"
#include "gui/hunt/Hunt.h"

// Two lists under two tabs, written once for either hunt. What everybody won is asked for on
// opening and fills the first list; the own wins are asked for when the second tab is shown. The
// answers come as messages, and their handlers turn each win into a line of coloured text.
template <class Hunt> class HuntLog final : public UIer {
public:
    HuntLog() : UIer("XunBaoXiTong.XunBaoRiZhi") {
        on([this](const typename Hunt::Records& d) {
            for (const msg::DrawRecord& won : d.list()) add("ListView1", wonText(1, won.item_bid(), won.name()));
            getControl<ListView>("ListView1").jumpToPercent(0);
        });
        on([this](const typename Hunt::Own& d) {
            // Cleared first, since each visit to the tab asks again and the lines would otherwise
            // double.
            getControl<ListView>("ListView2").clear();
            for (const int bid : d.item_bids()) add("ListView2", wonText(20, bid));
            getControl<ListView>("ListView2").jumpToPercent(0);
        });
        Hunt::askRecords();
        for (const char* name : {"Button_QuanFu", "Button_GeRen"}) tabs_.addBtn(getControl(name));
        tabs_.focusOn(0);
    }

private:
    void add(const char* name, const std::string& markup) {
        auto& list = getControl<ListView>(name);
        auto* line = list.push(std::make_unique<RichText>("", 22, Color{255, 255, 255, 255}));
        line->setWidth(list.size().width);
        line->setText(markup);
    }
    void showTab(int tab) {
        getControl("ListView1").setVisible(tab == 0);
        getControl("ListView2").setVisible(tab == 1);
        if (tab == 0) return;
        Neter::untilAnswered([this] {
            Hunt::askOwn();
            return this;
        });
    }

    Tabber tabs_{this, &HuntLog::showTab};
};

struct EquipDrawLog {
    static std::unique_ptr<UIer> make(const Args& args) {
        // The screen of a hunt passes its kLog here: 2 gives the peak hunt, 1 or any other number
        // the one for equipment.
        if (args.get<int>() == PeakHunt::kLog) return std::make_unique<HuntLog<PeakHunt>>();
        return std::make_unique<HuntLog<EquipHunt>>();
    }
};

WINDOW("equip.EquipDrawLog", EquipDrawLog)
