// Strengthening: copper makes a worn piece better step by step, one at a time or one after the other.
#include "controls/AttrLines.h"
#include "controls/ItemIcon.h"
#include "controls/ItemName.h"
#include "controls/Price.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameConfig.h"
#include "core/config/ItemConfig.h"
#include "core/system/GlobalManager.h"
#include "core/system/Language.h"
#include "ctrl/EquipController.h"
#include "equip.pb.h"
#include "gui/strengthen/ForgePage.h"

namespace {

constexpr int kCopper = 5, kRisen = 9135;
constexpr double kPause = 0.2;                               // between two steps, to watch and to stop
constexpr double kPatience = 5;                              // for an answer that may be lost with its connection

}  // namespace

class EquipStrengthen final : public ForgePage {
public:
    explicit EquipStrengthen(const Args& args)
        : ForgePage("QiangHuaXiTong.QiangHua", {.piece = "ImageZhuangBeiYou", .materials = {"ImageXiaoHao"}}, placeOf(args)) {
        ItemIcon::in(getControl("ImageXiaoHao"), GameConfig::MoneyCodeMap(kCopper).itemBid).setItemTipEx(kUi);
        setControlTouch("ButtonQiangHua", &EquipStrengthen::strengthen);
        setControlTouch("ButtonZiDong", [this] { isAuto_ ? setAuto(false) : (setAuto(true), strengthen()); });
        on(EVENT_SET_AUTO_STRENGTHEN, &EquipStrengthen::setAuto);
        on([this](const msg::s11301&) { followStep(); });
    }

private:
    bool isDue(const Place& at) const override { return EquipController::checkStrengthen(*at.piece); }
    Place first(const std::vector<Place>& places) const override { return firstDue(places); }

    void showRow(Node& row, const Place& at) override {
        ForgePage::showRow(row, at);
        setText(row, "TextDengJi", fmt::format("强化上限 +{}", mostOf(*at.piece)));
    }

    void show(const Place& at) override {
        if (std::exchange(shown_, at.pos) != at.pos) setAuto(false);
        getControl("PanelYouBian").setVisible(at.piece);
        if (!at.piece) return;
        const int lev = at.piece->strengthen_level;
        const bool isMax = EquipController::isStrengthenMax(*at.piece);
        const Value &row = rowOf(*at.piece), &next = rowOf(*at.piece, 1);
        showItemName(getControl<Label>("TextMing"), at.piece->bid);
        setText("TextDengJi1", fmt::format("+{}", lev));
        setText("TextDengJi2", fmt::format("+{}", lev + 1));
        setText("TextShangXian", fmt::format("上限 +{}", mostOf(*at.piece)));
        auto& bar = getControl<ProgressBar>("LoadingBarJinDu");
        bar.setPercent(isMax ? 100 : static_cast<float>(static_cast<double>(at.piece->strengthen_exp) * 100 / row["expMax"].toDouble(1)));
        bar.setText(isMax ? "已满级" : fmt::format("{}/{}", at.piece->strengthen_exp, row["expMax"].toInt64()));
        AttrLines::show(getControl("ColumnShuXing"), row["attr"], isMax ? Value() : next["attr"]);
        showPrice(getControl("JiaGe"), kCopper, row["coin"].toInt64());
        for (const char* below : {"TextDengJi2", "ImageJianTou", "PanelQiangHua"}) getControl(below).setVisible(!isMax);
        getControl("ColumnMan").setVisible(isMax);
    }

    static int mostOf(const BagItem& piece) { return EquipConfig::getEquipStrengthenMaxLev(ItemConfig::infoOf(piece.bid).itemStage); }
    static const Value& rowOf(const BagItem& piece, int further = 0) {
        return EquipConfig::getEquipStrengthenData(ItemConfig::infoOf(piece.bid).type, piece.strengthen_level + further);
    }

    void strengthen() {
        const Place at = chosen();
        if (!at.piece) return;
        if (GM::showItemSourceTips({{kCopper, rowOf(*at.piece)["coin"].toInt64()}})) return setAuto(false);
        EquipController::getInstance().c11301((asked_ = *at.piece).id);
        if (isAuto_) nextIn(kPatience, [this] { setAuto(false); });
    }

    // There is one run, however many steps the player asks for meanwhile.
    void nextIn(double seconds, std::function<void()> what) {
        TimerTool::remove(next_);
        next_ = after(seconds, std::move(what));
    }

    // The answer says nothing of success: the piece does. So the run ends with the first step that has brought nothing.
    void followStep() {
        const Place at = chosen();
        const bool isSame = at.piece && at.piece->id == asked_.id, hasRisen = isSame && at.piece->strengthen_level > asked_.strengthen_level;
        if (hasRisen) succeed(kRisen);
        if (!hasRisen && (!isSame || at.piece->strengthen_exp <= asked_.strengthen_exp)) setAuto(false);
        else if (isAuto_ && EquipController::isStrengthenMax(*at.piece)) setAuto(false);
        else if (isAuto_) nextIn(kPause, [this] { strengthen(); });
        if (isSame) asked_ = *at.piece;
    }

    void setAuto(const bool& isOn) {
        isAuto_ = isOn;
        if (!isOn) TimerTool::remove(next_);
        getControl<Button>("ButtonZiDong").setTitle(Language::get("strengthen", isOn ? 27 : 26));
    }

    int shown_ = -1;
    BagItem asked_;                                          // as it was before the step that is answered next
    bool isAuto_ = false;
    Timer next_;
};

WINDOW("strengthen.EquipStrengthen", EquipStrengthen)
