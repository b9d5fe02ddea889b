// Refining: materials raise a level of the worn piece, and each level makes all of its gems give more.
#include <cmath>

#include "controls/ItemIcon.h"
#include "core/config/EquipConfig.h"
#include "core/config/GameDataConfig.h"
#include "core/config/ItemConfig.h"
#include "core/figure/FrameAnimator.h"
#include "core/message/Message.h"
#include "core/system/Language.h"
#include "ctrl/EquipController.h"
#include "ctrl/RoleBagController.h"
#include "engine/base/Format.h"
#include "gui/strengthen/GemPage.h"

namespace {

constexpr int kRefineStage = 7, kRisen = 9188;
constexpr double kFillSpeed = 10;                            // per cent in each step

int64_t heldOf(int bid) { return RoleBagController::getInstance().getBagItemNumByBid(bid); }

}  // namespace

class EquipGemRefine final : public GemPage {
public:
    EquipGemRefine() : GemPage("QiangHuaXiTong.ZhuangBeiJingLian"), attr_(takeRow("Panel_ShuXing")) {
        setControlTouch("Btn_ShengJi", [this] { refine(1); });
        setControlTouch("Btn_ZiDong", [this] { refine(heldOf(material_)); });
    }

private:
    static bool isHighEnough(const Place& at) { return ItemConfig::infoOf(at.piece->bid).itemStage >= kRefineStage; }
    bool isDue(const Place& at) const override { return EquipController::checkEquipRefine(*at.piece); }
    // As if tapped, but once.
    Place first(const std::vector<Place>& places) const override { return std::exchange(hasBegun_, true) ? Place() : places.front(); }
    bool choosable(const Place& at) override {
        if (!isHighEnough(at)) Message::showMsg(kTooLow);
        return isHighEnough(at);
    }

    void showRow(Node& row, const Place& at) override {
        GemPage::showRow(row, at);
        getControl<ItemIcon>(row, "ButtonFrame").setString(fmt::format("+{}", at.piece->jinglian_jewel.lev));
        getControl(row, "PanelBaoShi").setVisible(isHighEnough(at));
        getControl(row, "TextTips").setVisible(!isHighEnough(at));
    }

    void show(const Place& at) override {
        const bool isFit = at.piece && isHighEnough(at);     // a lower one may have been put on since
        for (const char* control : {"PanelYouBian", "PanelJingYan", "PanelJingLian"}) getControl(control).setVisible(isFit);
        getControl("TextMeiYou").setVisible(!isFit);
        if (!isFit) return;
        const auto sums = EquipConfig::getEquipGemTotalAttrs(at.piece->jewels);
        const bool isOther = std::exchange(shown_, at.piece->id) != at.piece->id;
        if (isOther || sums != sums_) material_ = 0;         // the best one of those held
        sums_ = sums;
        showHoles(*at.piece);
        showAttrs(*at.piece);
        showMaterials(at.pos);
        const BagItem::Refining& now = at.piece->jinglian_jewel;
        if (isOther || now.lev < lev_) showLevel(now.lev, now.exp);
        else if (!running_ && (now.lev != lev_ || now.exp != exp_)) running_ = every(0, [this](double) { runOn(); });
    }

    // --- What the gems give
    struct Attr { std::string name, now, more; };
    void showAttrs(const BagItem& piece) {
        const int lev = piece.jinglian_jewel.lev;
        const bool isMax = EquipController::isRefineMax(piece);
        const int64_t percent = percentAt(piece.pos, lev), more = percentAt(piece.pos, lev + 1) - percent;
        std::vector<Attr> attrs;
        for (const auto& [code, sum] : sums_) {
            const auto text = [code](int64_t value) { return GameDataConfig::formatAttrNum(GameDataConfig::getGameInfo("role_attr", code), static_cast<double>(value)); };
            attrs.push_back({GameDataConfig::getGameDat("role_attr", code), text(sum * (100 + percent) / 100), text(sum * more / 100)});
        }
        if (!attrs.empty()) attrs.push_back({Language::get("equip", 55), fmt::format("{}%", percent), fmt::format("{}%", more)});
        getControl("TextBaoShiKong").setVisible(attrs.empty());
        getControl<ListView>("ListView_ShuXing").fill(*attr_, attrs, [this, isMax](Node& row, const Attr& attr) {
            setText(row, "Text_ShuXing", attr.name);
            setText(row, "Text_ShuXingNumPro", attr.now);
            setText(row, "Text_ShuXingNumBian", isMax ? "" : attr.more);
            getControl(row, "Image_JianTou").setVisible(!isMax);
        });
    }

    // --- Materials
    void showMaterials(int pos) {
        std::vector<int> bids;
        for (const Value& cost : EquipConfig::getJewelRefineCostData(pos).items()) bids.push_back(cost["item_bid"].toInt());
        if (bids.empty()) return;
        if (!material_) {
            const auto held = std::find_if(bids.rbegin(), bids.rend(), [](int bid) { return heldOf(bid) > 0; });
            material_ = held == bids.rend() ? bids.front() : *held;
        }
        for (size_t i = 0; i < bids.size(); ++i) {
            const int bid = bids[i];
            ItemIcon& icon = ItemIcon::in(getControl(fmt::format("Image_item{}", i + 1)), bid);
            icon.setNumStr(heldOf(bid), true);
            icon.setHL(bid == material_);
            icon.disableItemTips();
            if (bid == material_) icon.setItemTipEx(kUi);
            icon.setCallBack(bid == material_ ? std::function<void()>() : [this, bid] {
                material_ = bid;
                refresh();
            });
        }
        setText("Text_title", fill(Language::get("wing", 14), ItemConfig::infoOf(material_).name));
    }

    void refine(int64_t count) {
        if (const Place at = chosen(); at.piece) EquipController::getInstance().c11315(at.piece->id, material_, count);
    }

    // --- The level. After refining, the bar runs up to what the piece has by now.
    int64_t expAt(int lev) const { return EquipConfig::getJewelRefineData(chosen().pos, lev)["exp"].toInt64(); }

    void showLevel(int lev, int64_t exp) {
        TimerTool::remove(running_);
        lev_ = lev, exp_ = exp;
        fill_ = expAt(lev) ? static_cast<double>(exp) * 100 / static_cast<double>(expAt(lev)) : 0;
        writeLevel();
    }

    void writeLevel() {
        const int64_t full = expAt(lev_);
        setText("Text_dengji", fill(Language::get("equip", 54), lev_));
        setText("Text_BaiFenBi", full ? fmt::format("{}/{}", running_ ? static_cast<int64_t>(fill_ * static_cast<double>(full) / 100) : exp_, full) : "MAX");
        getControl<ProgressBar>("Bar_exp").setPercent(full ? static_cast<float>(fill_) : 100);
    }

    void runOn() {
        const Place at = chosen();
        if (!at.piece) return TimerTool::remove(running_);
        const BagItem::Refining& now = at.piece->jinglian_jewel;
        fill_ += kFillSpeed;
        if (lev_ >= now.lev && (!expAt(lev_) || fill_ * static_cast<double>(expAt(lev_)) >= static_cast<double>(now.exp) * 100)) return showLevel(now.lev, now.exp);
        if (fill_ >= 100) {
            ++lev_;
            fill_ = 0;
            auto* flash = getControl("Bar_exp").make<FrameAnimator>(kRisen);
            flash->bind({.right = -flash->size().width / 2});
            flash->play({.removeSelf = true});
        }
        writeLevel();
    }

    static constexpr const char* kTooLow = "7阶装备才可精炼";
    std::unique_ptr<Node> attr_;
    mutable bool hasBegun_ = false;
    int64_t shown_ = 0;                                      // the piece
    std::map<int, int64_t> sums_;                            // of its gems, without refining
    int material_ = 0;
    int lev_ = 0;                                            // as shown, with the bar's per cent
    int64_t exp_ = 0;
    double fill_ = 0;
    Timer running_;
};

WINDOW("strengthen.EquipGemRefine", EquipGemRefine)
