// The attribute medicines of a kind: how many were taken, what they give, and a button that takes one more. Mounts, wings, pets and
// the dan soul have one of these windows each; AttrMediController opens them.
#include <algorithm>

#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "controls/ItemPrice.h"
#include "controls/Tabber.h"
#include "core/config/GameConfig.h"
#include "core/pop/UIManager.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/growth/AttrMediController.h"
#include "engine/base/Format.h"
#include "medicine.pb.h"

// The list, rows_ and the buttons of tabber_ share one order, so the index of the chosen button is
// also the index of its row. The left list is drawn by showRows(), the details of the chosen
// medicine by show().
class AttrMedicine : public UIer {
public:
    explicit AttrMedicine(int type)
        : UIer("ChongWuXiTong.ChongWuHunShi"), type_(type), kind_(medicines_.kind(type)), row_(takeRow<Button>("ButtonItem")) {
        setDialog();
        if (!kind_.title.empty()) setText("Text_Title", kind_.title);
        setControlTouch("Btn_JiaCheng", [this] { UIManager::addTipLayer(create("DungRuleTips", Args(kind_.rule))); });
        // Nothing is redrawn on the touch itself; the numbers change when an update arrives and
        // goes through changed().
        setControlTouch("Btn_Up", [this] {
            if (const Value* chosen = this->chosen()) medicines_.c10581(type_, (*chosen)["id"].toInt());
        });
        rows_ = kind_.entries().items();
        // Must come before the rows are drawn and handed to tabber_, as the index ties them
        // together. Rows of equal seq keep the order of the config.
        std::ranges::stable_sort(rows_, {}, [](const Value& row) { return row["seq"].toInt(); });
        showRows();
        for (Node* row : getControl<ListView>("ListViewItem").items()) tabber_.addBtn(*row);
        tabber_.focusOn(0);
        on(EVENT_ATTR_MEDICINE_UPDATE, [this](const msg::s10581& d) { changed(d.type()); });
        on([this](const msg::s10580& d) { changed(d.type()); });
    }

private:
    // Updates of the other kinds come here too and are dropped. The list and the details both
    // depend on the count, so both are drawn again.
    void changed(int type) {
        if (type != type_) return;
        showRows();
        show();
    }
    // Null while nothing is chosen. The pointer leads into rows_, which stays unchanged once the
    // constructor has sorted it.
    const Value* chosen() const {
        const int index = tabber_.curIndex();
        return index < 0 ? nullptr : &rows_[static_cast<size_t>(index)];
    }
    // No record for the kind, or none for this medicine, counts as zero taken. In the return, uses
    // is tested first, so the empty iterator is never compared.
    int used(const Value& row) const {
        const AttrMediController::Uses* uses = medicines_.getUseDataByType(type_);
        const auto found = uses ? uses->find(row["id"].toInt()) : AttrMediController::Uses::const_iterator();
        return uses && found != uses->end() ? found->second : 0;
    }
    int most(const Value& row) const { return medicines_.getMaxLev(row["maxLev"], type_); }
    bool isOpen(const Value& row) const { return medicines_.isUnLock(row["unlockCond"], type_); }

    void showRows() {
        getControl<ListView>("ListViewItem").fill(*row_, rows_, [this](Node& cell, const Value& row) {
            ItemIcon::in(getControl(cell, "ImageItem"), row["itemBid"].toInt());
            showItemName(getControl<Label>(cell, "Text_MingZi"), row["itemBid"].toInt());
            auto& level = getControl<Label>(cell, "Text_DengJi");
            // A locked medicine shows a text in place of its level, and in red.
            level.setText(isOpen(row) ? fmt::format("Lv.{}/{}", used(row), most(row)) : Language::get("pet", 10));
            if (!isOpen(row)) level.setTextColor(GameConfig::RED);
            GM::updateRedPoint(&cell, medicines_.isRedByTypeAndId(type_, row["id"].toInt()));
        });
    }

    void show() {
        const Value* chosen = this->chosen();
        if (!chosen) return;
        const Value& row = *chosen;
        const int used = this->used(row), most = this->most(row), item = row["itemBid"].toInt();
        ItemIcon::in(getControl("ImageFrame"), item).setItemTipEx(kind_.tipsUi);
        showItemName(getControl<Label>("TextName"), item);
        setText("TextMaxLv", fmt::format("Lv.{}", most));
        // The bar and the text of the lock exclude each other: one is visible exactly when the
        // other is not.
        getControl("ImageJinDuTiaoBG").setVisible(isOpen(row));
        getControl("Text_SuoDing").setVisible(!isOpen(row));
        setText("Text_SuoDing", medicines_.getLockText(row["unlockCond"], type_));
        setText("TextJinDu", fmt::format("{}/{}", used, most));
        // Guards the division when the limit is 0. With 3 of 12 taken the bar stands at 25.
        getControl<ProgressBar>("LoadingBarJinDuTiao").setPercent(most > 0 ? 100.f * static_cast<float>(used) / static_cast<float>(most) : 0);

        // What the medicines give now, and what they would give with one more. An attribute worth
        // 20 with 3 taken gives 60 now and 80 next; at the limit next stays empty.
        std::map<int, double> now, next;
        for (const Value& attr : row["attr"].items()) {
            now[AttrLines::codeOf(attr)] = used * AttrLines::valueOf(attr);
            if (used < most) next[AttrLines::codeOf(attr)] = (used + 1) * AttrLines::valueOf(attr);
        }
        AttrLines::show(getControl("ListViewAttr"), now, next);
        ItemPrice::in(getControl("Image_kuang"), Reward::of(row["costItems"].at(0)), kind_.tipsUi);
        GM::updateRedPoint(&getControl("Btn_Up"), medicines_.isRedByTypeAndId(type_, row["id"].toInt()));
    }

    // Must stay above kind_: members are initialised in the order of their declaration, and kind_
    // is fetched through this one.
    AttrMediController& medicines_ = AttrMediController::getInstance();
    const int type_;
    const AttrMediController::Kind& kind_;
    std::vector<Value> rows_;
    std::unique_ptr<Node> row_;
    // The arguments are not needed, as show() asks for the chosen row itself.
    Tabber tabber_{[this](Node&, int) { show(); }};
};

// Fixes the kind at compile time, so that each window is a type of its own that can be made
// without arguments.
template <int type> struct MedicineOf final : AttrMedicine {
    MedicineOf() : AttrMedicine(type) {}
};
using RideMonsterSoul = MedicineOf<AttrMediController::Mount>;
using WingFeather = MedicineOf<AttrMediController::Wing>;
using PetSoulStone = MedicineOf<AttrMediController::Pet>;
using DanSpirit = MedicineOf<AttrMediController::DanSoul>;

WINDOW("ride.RideMonsterSoul", RideMonsterSoul)
WINDOW("wing.WingFeather", WingFeather)
WINDOW("pet.PetSoulStone", PetSoulStone)
WINDOW("weaponSoul.DanSpirit", DanSpirit)
