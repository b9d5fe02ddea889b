// All corps of the peak duel, for who is in none: to join one, or to found another.
#include "core/message/Message.h"
#include "core/pop/UIManager.h"
#include "core/system/Language.h"
#include "ctrl/contests/TopDuelController.h"
#include "ctrl/role/RoleController.h"
#include "engine/base/Format.h"

namespace {
constexpr int kPage = 5;  // corps that are asked for at once
constexpr int kIsFull = 15;  // a text
}

class TopDuelCorpsApply final : public UIer {
public:
    TopDuelCorpsApply() : UIer("DianFengDuiJue.ZhanDuiLieBiao") {
        setDialog();
        list_.setScrollBar(false);
        hidesFull_.setChecked(true);
        hidesFull_.onChange([this](bool) {
            list_.clear();
            next_ = 0;
        });
        setControlTouch("Button_chuangjian", [this] {
            UIManager::addPanel(*this, create("topduel.TopDuelCorpsCreate"));
            close();
        });
        on(EVENT_TOPDUEL_CORPS_LIST, &TopDuelCorpsApply::add);
        every(0, [this](double) { makeRow(); });
        ask();
    }

private:
    void ask() {
        isAsking_ = true;
        duel_.c12229(static_cast<int>(all_.size()) + 1, kPage);
    }
    void add(const msg::s12229& page) {
        isAsking_ = false;
        const size_t before = all_.size();
        for (const msg::CorpsEntry& corps : page.corps_list())  // the list may have moved between two pages
            if (std::ranges::find(all_, corps.corps_id(), &msg::CorpsEntry::corps_id) == all_.end()) all_.push_back(corps);
        hasMore_ = all_.size() > before && static_cast<int>(all_.size()) < page.total_num();
    }

    static bool isFull(const msg::CorpsEntry& corps) { return corps.num() >= TopDuelController::kCorpsFull; }
    // One a frame, so that long lists do not halt the game. At their end it asks for more: also when all that came are hidden.
    void makeRow() {
        while (next_ < all_.size() && hidesFull_.isChecked() && isFull(all_[next_])) ++next_;
        if (next_ < all_.size()) showCorps(*list_.push(row_->clone()), all_[next_++]);
        else if (hasMore_ && !isAsking_ && list_.isAtEnd()) ask();
    }
    void showCorps(Node& row, const msg::CorpsEntry& corps) {
        setText(row, "Text_xuhao", std::to_string(list_.items().size()));
        setText(row, "Text_zhanduiming", corps.corps_name());
        setText(row, "Text_duizhangming", corps.leader_name());
        setText(row, "Text_duanwei", duel_.kContest.dan(corps.dan_id())["danName"].text());
        setText(row, "Text_renshu", fmt::format("{}/{}", corps.num(), TopDuelController::kCorpsFull));
        auto& button = getControl<Button>(row, "Button_shenqing");
        setControlTouch(button, [this, &button, id = corps.corps_id(), full = isFull(corps)] {
            button.setEnabled(false);
            if (full) return Message::showMsg(Language::get("topduel", kIsFull));
            const auto& own = RoleController::getInstance().roleBaseVo;
            duel_.c12217(TopDuelController::Application, own.rid, own.srv_id, id);
        });
    }

    TopDuelController& duel_ = TopDuelController::getInstance();
    ListView& list_ = getControl<ListView>("ListView_1");
    CheckBox& hidesFull_ = getControl<CheckBox>("CheckBox_1");
    const std::unique_ptr<Node> row_ = takeRow("Image_zhandui");
    std::vector<msg::CorpsEntry> all_;  // that have come
    size_t next_ = 0;  // of them to be shown
    bool isAsking_ = false, hasMore_ = false;
};

WINDOW("topduel.TopDuelCorpsApply", TopDuelCorpsApply)
