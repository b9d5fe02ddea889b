// Base of every window, panel and page. A window binds a layout, finds its controls by name and handles them:
//
//     class ShopWindow final : public UIer {
//     public:
//         explicit ShopWindow(const Args& args) : UIer("ShangCheng.ShangDian") {
//             getControl<Label>("Text_Title").setText("商城");
//             setControlTouch("ButtonBuy", &ShopWindow::buy);
//             on(EVENT_ROLE_ASSETS_CHANGE, &ShopWindow::showMoney);
//         }
//     ...
//     WINDOW("shop.ShopWindow", ShopWindow)           // at the end of the .cpp file
//
// Others open it by its module name or its UI id, and never include it. Its timers, events and actions end with it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/pop/Args.h"
#include "core/system/Listening.h"
#include "engine/node/Node.h"
#include "engine/ui/Control.h"
#include "engine/ui/ListView.h"
#include "engine/ui/RichText.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Widgets.h"

class UIer : public Listening<Node> {
public:
    enum Kind { LT_NONE = 0, LT_NORMAL = 1, LT_NORMAL_WITH_CHILD = 2, LT_DIALOG = 3 };

    // An empty key: a window without a layout. The window takes the layout's size, or fills what it is put into where
    // the layout says so. It stands with its middle where it is placed.
    explicit UIer(std::string_view layoutKey = "");

    // Makes the window of a module. Nothing when there is no such module, or when the window declines to open: its
    // `make` gives nothing, or it closes itself while it is constructed.
    // `host` is the window that it becomes a part of.
    static std::unique_ptr<UIer> create(std::string_view module, const Args& args = {}, UIer* host = nullptr);
    using Maker = std::function<std::unique_ptr<UIer>(const Args&)>;
    static bool define(std::string_view module, Maker maker);
    static bool isDefined(std::string_view module);

    // A control that the layout must have: when it is missing, the log says so and a control that nobody sees
    // answers for it. For one that may be missing: find<T>(name).
    template <class T = Node> T& getControl(std::string_view name) { return getControl<T>(*this, name); }
    // The same below one control: in a row that the window has cloned.
    template <class T = Node> T& getControl(Node& below, std::string_view name) {
        return control<T>(below, name, layoutKey_.empty() ? layerName_ : layoutKey_);
    }
    // The hidden row that a layout holds for its list: out of the layout, and visible, to be cloned. One that its window treats
    // as a button is a takeRow<Button>.
    template <class T = Node> std::unique_ptr<T> takeRow(std::string_view name) {
        T& row = getControl<T>(name);
        row.detach().release();
        row.setVisible(true);
        return std::unique_ptr<T>(&row);
    }

    void setText(std::string_view label, std::string_view text) { getControl<Label>(label).setText(text); }
    void setText(Node& below, std::string_view label, std::string_view text) { getControl<Label>(below, label).setText(text); }

    // What a tap on a control does: a member function that takes nothing or the tapped control, or any callable.
    template <class Self> void setControlTouch(Node& control, void (Self::*handler)()) {
        control.onTap([self = static_cast<Self*>(this), handler] { (self->*handler)(); });
    }
    template <class Self> void setControlTouch(Node& control, void (Self::*handler)(Node&)) {
        control.onTap([self = static_cast<Self*>(this), handler, &control] { (self->*handler)(control); });
    }
    void setControlTouch(Node& control, std::function<void()> handler) { control.onTap(std::move(handler)); }
    template <class Handler> void setControlTouch(std::string_view name, Handler handler) { setControlTouch(getControl(name), handler); }

    // A tap opens the window of that UI id.
    void setControlOpen(std::string_view name, int uiId, const Args& args = {});

    // Closes the window, also for the window manager. Windows that override it call it from their override.
    virtual void removeUI(bool sound = true);
    void close() { removeUI(); }  // the same, as a handler; what "ButtonClose" does unless it is told otherwise

    void addAlertBackground(float opacity = 0.6f);  // dims what lies behind; takes its touches
    void setDialog(float opacity = 0.6f);  // the same for a small window: a tap beside it closes it, and the main screen stays
    void startUIEffect(int kind);  // the opening effect of a GameConfig::UIType
    virtual void playOpenSound();
    virtual void playCloseSound();

    // The window that this one is a page of, also while the page is constructed. Nothing for a window by itself, or when
    // the host is no T.
    template <class T = UIer> T* host() const { return dynamic_cast<T*>(host_.get()); }
    // The host shows this page again after others. (The first time is the constructor's.)
    virtual void shownAgain() {}
    // The window is whole, the constructors of all its classes have run; it is not on the screen yet.
    virtual void ready() {}

    Node& layout() { return *layout_; }  // the root of the layout
    const std::string& layerName() const { return layerName_; }
    Kind layerType() const { return layerType_; }
    void setLayerType(Kind kind) { layerType_ = kind; }

private:
    std::string layerName_, layoutKey_;
    Kind layerType_ = LT_NONE;
    Node* layout_ = nullptr;
    Weak<UIer> host_;
};

namespace detail {
template <class Window> std::unique_ptr<UIer> makeWindow(const Args& args) {
    if constexpr (requires { Window::make(args); }) return Window::make(args);  // may decline: gives nothing
    else if constexpr (std::is_constructible_v<Window, const Args&>) return std::make_unique<Window>(args);
    else return std::make_unique<Window>();
}
}  // namespace detail

#define WINDOW(module, Window) [[maybe_unused]] static const bool window##Window = UIer::define(module, detail::makeWindow<Window>);
