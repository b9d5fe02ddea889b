// Founding a corps, with a name and an emblem, and giving it another name.
#include "controls/CellList.h"
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/contests/TopDuelController.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "gui/topduel/CorpsParts.h"

namespace {
constexpr int kNoName = 11;  // a text
const Value& emblems() { return TopDuelController::kContest.rows("CorpsIconData"); }
}

// Holds what founding and renaming have in common: the name is read and checked here, and the
// derived class decides in send() which request it goes into.
class TopDuelCorpsNaming : public UIer {
protected:
    explicit TopDuelCorpsNaming(std::string_view layout) : UIer(layout) {
        setDialog();
        setControlTouch("Button_chuangjian", [this] {
            // Trimmed first, so a name of nothing but spaces counts as empty. The window then
            // stays open for another try.
            const std::string name = trimText(getControl<TextField>("TextField_Name").text());
            if (name.empty()) return Message::showMsg(Language::get("topduel", kNoName));
            send(name);
            close();
        });
    }
    // Called from a tap and not from the constructor, during which the derived class does not
    // exist yet.
    virtual void send(const std::string& name) = 0;

    TopDuelController& duel_ = TopDuelController::getInstance();
};

// The emblem is picked in a window of its own, which reports back through
// EVENT_TOPDUEL_ICON_CHOOSE.
class TopDuelCorpsCreate final : public TopDuelCorpsNaming {
public:
    TopDuelCorpsCreate() : TopDuelCorpsNaming("DianFengDuiJue.ChuangJianZhanDui") {
        setControlTouch("Button_genghuan", [this] { UIManager::addPanel(*this, create("topduel.TopDuelCorpsIcon")); });
        on(EVENT_TOPDUEL_ICON_CHOOSE, [this](int iconId) { setIcon(iconId); });
        setIcon(Random::index(static_cast<int>(emblems().size())));
    }

private:
    void setIcon(int iconId) {
        // Kept for send(), which runs only once the name is confirmed.
        iconId_ = iconId;
        showCorpsFlag(getControl<Image>("Image_ditu"), iconId);
    }
    void send(const std::string& name) override { duel_.c12215(name, iconId_); }

    int iconId_ = 0;
};

// Needs no more than the name, so the emblem plays no part here.
class TopDuelCorpsNameChange final : public TopDuelCorpsNaming {
public:
    TopDuelCorpsNameChange() : TopDuelCorpsNaming("DianFengDuiJue.ZhanDuiGaiMing") {}

private:
    void send(const std::string& name) override { duel_.c12216(name); }
};

// Offers each emblem of the table as a cell. A tap sends the id round as an event and closes the
// window, which therefore need not know who opened it.
class TopDuelCorpsIcon final : public UIer {
public:
    TopDuelCorpsIcon() : UIer("DianFengDuiJue.XuanZeBiaoZhi") {
        setDialog();
        getControl<ListView>("ListView_1").setScrollBar(false);
        cells_.fill(emblems().items(), [this](Node& flag, const Value& emblem) {
            const int id = emblem["id"].toInt();
            // The cast is not checked at run time: the layout's Panel_1 has to be an Image,
            // whatever its name says.
            showCorpsFlag(static_cast<Image&>(flag), id);
            setControlTouch(flag, [this, id] {
                EventManager::dispatch(EVENT_TOPDUEL_ICON_CHOOSE, id);
                close();
            });
        });
    }

private:
    CellList cells_{getControl<ListView>("ListView_1"), takeRow("Panel_1")};
};

WINDOW("topduel.TopDuelCorpsCreate", TopDuelCorpsCreate)
WINDOW("topduel.TopDuelCorpsNameChange", TopDuelCorpsNameChange)
WINDOW("topduel.TopDuelCorpsIcon", TopDuelCorpsIcon)
