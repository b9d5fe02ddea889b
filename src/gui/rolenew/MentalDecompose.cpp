// UI id 479: takes spirit stones of the bag apart, by hand or all up to a quality, and sets whether a full bag is emptied by itself.
#include "controls/CellList.h"
#include "controls/DropMenu.h"
#include "controls/SpiritIcon.h"
#include "core/config/GameConfig.h"
#include "core/message/Message.h"
#include "core/pop/Refresh.h"
#include "core/pop/SysDialogNewBox.h"
#include "core/system/Language.h"
#include "ctrl/items/MentalController.h"
#include "ctrl/role/RoleController.h"

// Keeps a list of chosen stone ids and sends them to be taken apart. The list is filled by a
// quality from the menu or by touching single cells, and show prunes it against the bag before it
// draws the sum, the button and the cells. The tick box and the menu's quality live in the
// controller, and each change by the player is sent with c12340.
class MentalDecompose final : public UIer {
public:
    MentalDecompose() : UIer("ShenShiXiTong.ShenShiFenJie") {
        setDialog();
        auto& isAuto = getControl<CheckBox>("CheckBox_ZiDong");
        // The stored setting goes in before the handler is attached, so drawing it cannot send
        // c12340.
        isAuto.setChecked(spirits_.autoDecompose);
        isAuto.onChange([this](bool isTicked) {
            spirits_.autoDecompose = isTicked;
            spirits_.c12340();
        });
        setControlTouch("Button_ShuoMing", [] { SysDialogNewBox::show({.msgId = kRules}); });
        setControlTouch("Button_FenJie", &MentalDecompose::decompose);
        const std::vector<DropMenu::Choice> choices{{3, Language::get("spirit", 10), GameConfig::ORANGE},
            {2, Language::get("spirit", 9), GameConfig::PURPLE}, {1, Language::get("spirit", 8), GameConfig::BLUE}};
        qualities_.show(choices);
        for (const DropMenu::Choice& choice : choices)
            if (choice.value == spirits_.autoDecomposeTy) qualities_.setText(choice), select(choice.value);
        on(EVENT_SPIRIT_UPDATE, Refresh(*this, [this] { show(); }));
        show();
    }

private:
    static constexpr int kRules = 47901;
    static constexpr size_t kPerLine = 6, kMostShown = 450;

    void choose(int quality) {
        spirits_.autoDecomposeTy = quality;
        spirits_.c12340();
        select(quality);
        show();
    }
    void select(int quality) {
        // A new quality replaces the whole selection, stones picked by hand included.
        selected_.clear();
        for (const Spirit& spirit : spirits_.getDecomposeListByQly(quality)) selected_.push_back(spirit.id);
    }

    void show() {
        const std::vector<Spirit>& bag = spirits_.spirit_list;
        int64_t essence = 0;
        // One pass does two things: ids no longer in the bag are dropped, and the rest add their
        // exp. It has to run before the sum and the button are drawn. With {5, 8} chosen and 8
        // gone, {5} is left and only its exp counts.
        std::erase_if(selected_, [&](int64_t id) {  // it has left the bag
            const auto held = std::ranges::find(bag, id, &Spirit::id);
            if (held != bag.end()) essence += held->conf()["exp"].toInt64();
            return held == bag.end();
        });
        setText("Text_ShenShiJingHua", std::to_string(RoleController::getInstance().roleAssetsVo.spirit_essence));
        setText("Text_add", fmt::format("+{}", essence));
        getControl<Button>("Button_FenJie").setBright(!selected_.empty());

        std::vector<Spirit> cells(bag.begin(), bag.begin() + static_cast<std::ptrdiff_t>(std::min(bag.size(), kMostShown)));
        // Fills up the last line, and at least CellList::kLines lines: 14 stones need (14 + 5) / 6
        // = 3 lines, so 18 cells.
        cells.resize(std::max((cells.size() + kPerLine - 1) / kPerLine, CellList::kLines) * kPerLine);
        cells_.fill(std::move(cells), [this](Node& cell, const Spirit& spirit) {
            setControlTouch(cell, [this, id = spirit.id] {
                // Cells added as padding have the id 0 and do nothing when touched.
                if (id) touch(id);
            });
            SpiritIcon* icon = SpiritIcon::in(cell, spirit.index);
            if (!icon) return;
            icon->setSelected(std::ranges::count(selected_, spirit.id));
            icon->setGoodSpirit(spirits_.checkSpiritList(spirit.type(), spirit.qlty()));
        });
    }

    void touch(int64_t id) {
        // erase returns how many ids it removed; 0 means the stone was not chosen yet, so it is
        // added.
        if (!std::erase(selected_, id)) selected_.push_back(id);
        show();
    }

    void decompose() {
        if (selected_.empty()) return Message::showMsg(Language::get("spirit", 12));
        spirits_.c12335(selected_);
        close();
    }

    MentalController& spirits_ = MentalController::getInstance();
    std::vector<int64_t> selected_;
    // qualities_ is built with a reference to this row, so it has to be declared first.
    const std::unique_ptr<Node> choice_ = takeRow("Button_cell");
    DropMenu qualities_{*this, layout(), {"Image_DiBan1", "Text_ShaiXuan", "Button_ShaiXuan", "Image_ShaiXuan", "ListView_CaiLiao", ""},
        *choice_, [this](int quality) { choose(quality); }};
    CellList cells_{getControl<ListView>("ListView_BeiBao"), takeRow("Panel_tiao")};
};

WINDOW("rolenew.MentalDecompose", MentalDecompose)
