/*
 * Builds and shows the message dialog, from a row of the notices table or from the caller's own
 * text. show first settles whether a dialog is needed at all: a running guide suppresses it unless
 * the options say ends, and a muted notice runs its callback at once. The constructor then fills
 * the window through useNotice or setRichText, and the yes and no buttons or the countdown lead to
 * confirm or refuse. Both run the caller's callback before closing, and confirm also records a
 * ticked box in the MutedNotices set that show consults next time.
 */
#include "core/pop/SysDialogNewBox.h"

#include <set>

#include "core/config/MainUIConfig.h"
#include "core/pop/GuideManager.h"
#include "core/pop/MainUI.h"
#include "core/pop/UIManager.h"
#include "core/system/Session.h"
#include "engine/base/Format.h"
#include "engine/node/Stage.h"
#include "engine/ui/Box.h"

namespace {

constexpr float kGap = 16;  // between the parts of the message

class MutedNotices final : public Ctrl<MutedNotices> {
public:
    std::set<int> ids;
};

// "pa1", "pa2", ... stand for the values. A placeholder without one stays; what a value contains is never replaced.
std::string withValues(std::string_view text, const std::vector<std::string>& values) {
    std::string out;
    // Example: with two values, "pa2" gives the second, while "pa12" exceeds the count, so its p
    // is copied and scanning goes on at the next character.
    for (size_t at = 0; at < text.size();) {
        size_t end = at + 2;
        // At most three digits are read, so "pa1234" is looked up as 123.
        if (text.substr(at, 2) == "pa")
            while (end < text.size() && end < at + 5 && text[end] >= '0' && text[end] <= '9') ++end;
        const auto number = end > at + 2 ? parseWhole(text.substr(at + 2, end - at - 2), 0) : 0;
        if (number >= 1 && number <= static_cast<long long>(values.size())) {
            // Escaped, so that markup characters in a value show as text.
            out += escapeMarkup(values[static_cast<size_t>(number) - 1]);
            at = end;
        } else {
            out += text[at++];
        }
    }
    return out;
}

}  // namespace

void SysDialogNewBox::setQuickTips(int msgId, bool muted) {
    auto& ids = MutedNotices::getInstance().ids;
    muted ? void(ids.insert(msgId)) : void(ids.erase(msgId));
}
bool SysDialogNewBox::isHaveQuickTips(int msgId) { return MutedNotices::getInstance().ids.contains(msgId); }

SysDialogNewBox* SysDialogNewBox::show(const Options& options) {
    if (GuideManager::isGuideStart()) {
        if (!options.ends) return nullptr;
        GuideManager::end();  // nothing is left that it could guide through
    }
    const Value& notice = MainUIConfig::getNoticeById(options.msgId);
    // Muting counts only for a notice that offers the box; with an empty checkMsg the dialog shows
    // even if its id is in the set.
    if (!notice["checkMsg"].text().empty() && isHaveQuickTips(options.msgId)) {
        if (options.callback) options.callback();
        return nullptr;
    }
    std::unique_ptr<SysDialogNewBox> made(new SysDialogNewBox(options));
    SysDialogNewBox* dialog = made.get();
    if (GetMainUI() && GetMainUI()->isInFront()) {
        dialog->setName(options.ends ? "SysDialogEnd" : "SysDialogNewBox");  // the latter goes when all windows close
        UIManager::addTipLayer(std::move(made), options.uiLevel);
    } else if (Stage::scene()) {
        Stage::scene()->add(std::move(made), 999)->bind({});
    } else {
        return nullptr;
    }
    return dialog;
}

SysDialogNewBox::SysDialogNewBox(const Options& options)
    : UIer("CommonUI.TiShiKuang"),
      options_(options),
      staysAfterYes_(options.notCloseSelf),
      area_(&getControl<Box>("PanelRichText")),
      text_(area_->make<RichText>()) {
    area_->setGap({0, kGap});
    text_->setLineSpace(5);
    text_->setAlign(Align::Middle);
    setLayerType(LT_DIALOG);
    setTouchable(true);
    if (options.showbg) addAlertBackground();
    setControlTouch("ButtonYes", [this] { confirm(false); });
    setControlTouch("ButtonOnlyYes", [this] { confirm(true); });
    setControlTouch("ButtonNo", &SysDialogNewBox::refuse);
    // Closing this way runs neither callback and stores no tick.
    setControlTouch("ButtonClose", [this] { removeUI(false); });
    getControl("ButtonClose").setVisible(!options.hideClose);
    if (!options.title.empty()) setTitle(options.title);

    // A notice row wins over msg and type, which are used when msgId finds none.
    if (const Value& notice = MainUIConfig::getNoticeById(options.msgId)) {
        useNotice(notice);
    } else if (!options.msg.empty()) {
        setType(options.type);
        setRichText(options.msg);
    }
    startUIEffect(0);
}

void SysDialogNewBox::useNotice(const Value& notice) {
    const int type = notice["type"].toInt();
    const auto caption = [&](const char* button, const std::string& text) {
        auto* label = getControl(button).find<Label>("TextDesc");
        if (label && !text.empty()) label->setText(text);
    };
    if (!notice["title"].text().empty()) setTitle(notice["title"].text());
    caption(type == Ok ? "ButtonOnlyYes" : "ButtonYes", notice["yes"].text());
    caption("ButtonNo", notice["no"].text());
    setType(type);

    if (!notice["icon"].text().empty()) {
        auto* image = area_->make<Image>();
        image->setPicture(notice["icon"].text() + ".png", true);  // at once: all are arranged by their sizes
        const float zoom = static_cast<float>(notice["zoom"].toDouble());
        image->setScale(zoom > 0 ? zoom : 1);
    }
    if (!notice["checkMsg"].text().empty()) {
        auto* row = area_->make<Box>();
        row->setGap({10, 0});
        check_ = row->make<CheckBox>();
        check_->setName("CheckBoxTips");
        check_->setPicture(check_->path(), true);  // at once, as the dialog is arranged by its size
        check_->setChecked(options_.selected);
        row->make<RichText>(notice["checkMsg"].text());
        row->onTap([this] { check_->tap(); });  // the words answer too
    }
    setRichText(withValues(notice["msg"].text(), options_.params));
    // Comes after setType, because countDown picks its button by which one is visible.
    if (const int seconds = notice["yesTime"].toInt(); seconds > 0) countDown(notice["yes"].text(), seconds);
}

void SysDialogNewBox::setTitle(std::string_view title) { getControl<Label>("Text_1").setText(title); }

void SysDialogNewBox::setType(int type) {
    if (type < Ok || type > NoButton) return;
    getControl("ButtonOnlyYes").setVisible(type == Ok);
    getControl("ButtonYes").setVisible(type == YesNo);
    getControl("ButtonNo").setVisible(type == YesNo);
}

void SysDialogNewBox::setRichText(std::string_view markup) {
    // The old limit is lifted first, so that the text's own width is measured; a new limit is set
    // only when that exceeds the area.
    text_->setWidth(0);
    text_->setText(markup);
    if (text_->size().width > area_->size().width) text_->setWidth(area_->size().width);
    grow();
}

void SysDialogNewBox::addItemIcon(std::unique_ptr<Node> icon) {
    if (!icon) return;
    auto* box = area_->make<Image>("UIImages/common_box_bg.png", Size{80, 80});
    icon->setPosition(0, 0);
    box->add(std::move(icon))->center();
    if (check_) check_->parent()->moveTo(*area_);  // stays below what it is asked about
    grow();
}

void SysDialogNewBox::grow() {
    // One gap is taken off in advance, as the loop adds one per part. Parts of 80 and 60 in an
    // area 100 high give -116 + 96 + 76 = 56, so the dialog gets 56 higher, up to 20 below the
    // stage height.
    float more = -kGap - area_->size().height;
    for (const auto& part : area_->children()) more += part->size().height * part->scale().y + kGap;
    if (more > 0) setSize(size().width, std::min(size().height + more, Stage::size().height - 20));
}

void SysDialogNewBox::countDown(const std::string& caption, int seconds) {
    auto* label = getControl(getControl("ButtonOnlyYes").isVisible() ? "ButtonOnlyYes" : "ButtonYes").find<Label>("TextDesc");
    // An empty caption falls back on the button's present text, read once here, before show
    // appends the number to it.
    const std::string text = caption.empty() && label ? label->text() : caption;
    const auto show = [label, text](int left) {
        if (label) label->setText(fill("%s(%s)", text, left));
    };
    show(seconds);
    // With 5 seconds, "(5)" stands at once and the first step shows 4; the last one confirms as
    // the yes button does, so staysAfterYes_ still holds.
    TimerTool::addCountdown(*this, 1, seconds, [this, show, left = seconds](double, bool finished) mutable {
        if (finished) confirm(false);
        else show(--left);
    });
}

void SysDialogNewBox::confirm(bool alwaysCloses) {
    if (options_.callback) {
        // Muted before the callback, so the same notice raised from within it already finds the
        // player's choice.
        if (check_ && check_->isChecked()) setQuickTips(options_.msgId);
        options_.callback();
    }
    // The callback may have closed the dialog already.
    if (isAlive() && (alwaysCloses || !staysAfterYes_)) removeUI(false);
}

void SysDialogNewBox::refuse() {
    if (options_.callbackCancel) options_.callbackCancel();
    if (isAlive()) removeUI(false);
}
