/*
 * Makes windows by module name and gives them their common behaviour. A table maps a name to its
 * maker; UIer::create looks the maker up, leaves name and host in beingMade for the constructor to
 * take, and calls ready() once the window is whole. The constructor builds the layout, stretches
 * it over the window and wires the close button if there is one. removeUI ends a window through
 * the UI manager, its parent or endLife, depending on who holds it.
 */
#include "core/pop/UIer.h"

#include "core/network/Neter.h"
#include "core/pop/UIManager.h"
#include "core/pop/WindowModules.h"
#include "core/system/SoundController.h"
#include "engine/base/Logger.h"
#include "engine/node/Action.h"
#include "engine/node/Stage.h"
#include "engine/ui/Layout.h"

namespace {

constexpr int kBackdropZ = -1000;  // behind everything else of the window
constexpr int kOpeningTag = 0x0b1e;

// What the next window constructed is.
struct {
    std::string module;
    Weak<UIer> host;
} beingMade;

constexpr std::string_view kPageArea = "PanelPage";

}  // namespace

// A local static exists as soon as somebody asks for it, so WINDOW lines can fill the table during
// static initialisation in whatever order their files come.
std::map<std::string, UIer::Maker, std::less<>>& windowModules() {
    static std::map<std::string, UIer::Maker, std::less<>> all;
    return all;
}

// The exchange empties beingMade, so a further window constructed inside this one does not take
// the same name and host. Without a layout, layout_ stays the window itself.
UIer::UIer(std::string_view layoutKey)
    : layerName_(std::exchange(beingMade.module, {})), layoutKey_(layoutKey), layout_(this), host_(std::exchange(beingMade.host, nullptr)) {
    setAnchor(.5f, .5f);
    if (layoutKey.empty()) return;
    auto layout = Layout::build(layoutKey);
    if (layout->binding()) {
        bind(*layout->binding());  // a layout that fills its surroundings makes the window do so
        if (const Node* area = host_ ? host_->find(kPageArea) : nullptr) {  // a page has its size from the start
            Node room(area->size());
            layout = room.add(std::move(layout))->detach();
        }
    }
    setSize(layout->size());
    layout_ = add(std::move(layout));
    layout_->bind({.left = 0, .right = 0, .top = 0, .bottom = 0});
    if (Node* closes = find("ButtonClose")) setControlTouch(*closes, &UIer::close);
}

bool UIer::define(std::string_view module, Maker maker) {
    // A second definition of a name replaces the first and gives false.
    return windowModules().insert_or_assign(std::string(module), std::move(maker)).second;
}

bool UIer::isDefined(std::string_view module) { return windowModules().contains(module); }

std::unique_ptr<UIer> UIer::create(std::string_view module, const Args& args, UIer* host) {
    const auto found = windowModules().find(module);
    if (found == windowModules().end()) {
        Logger::error("there is no window module", module);
        return nullptr;
    }
    std::unique_ptr<UIer> window;
    Neter::untilAnswered([&] {
        beingMade = {found->first, host};
        window = found->second(args);
        // Emptied for a maker that constructed nothing; the next window made by hand would
        // otherwise take this name.
        beingMade = {};
        if (!window) return window.get();
        // Set again, because a maker may construct another window first, which then took the
        // entry.
        window->layerName_ = found->first;
        window->host_ = host;
        if (window->isAlive()) window->ready();
        if (!window->isAlive()) window.reset();  // it has closed itself at once
        return window.get();
    });
    return window;
}

void UIer::setControlOpen(std::string_view name, int uiId, const Args& args) {
    setControlTouch(name, [uiId, args] { UIManager::loadUILayer(uiId, args); });
}

void UIer::removeUI(bool sound) {
    if (!isAlive()) return;
    if (sound) playCloseSound();
    // The comparison keeps a second window of the same module from closing the one that the
    // manager runs.
    if (!layerName_.empty() && UIManager::getRunningUILayer(layerName_) == this) UIManager::closeRunningUILayer(layerName_);
    else if (parent()) removeFromParent();
    else endLife();  // still under construction, or held by its maker
}

void UIer::addAlertBackground(float opacity) {
    auto* dim = child<Panel>("alertBackground");
    if (!dim) {
        dim = add(std::make_unique<Panel>(), kBackdropZ);
        dim->setName("alertBackground");
        dim->setTouchable(true);
    }
    dim->setBackground(Color{0, 0, 0, static_cast<uint8_t>(std::clamp(opacity, 0.0f, 1.0f) * 255)});
    // Large enough to cover the screen wherever the window stands.
    dim->setSize(Stage::size().width * 3, Stage::size().height * 3);
    dim->bind({});
}

void UIer::setDialog(float opacity) {
    setLayerType(LT_DIALOG);
    addAlertBackground(opacity);
    setControlTouch("alertBackground", &UIer::close);
}

void UIer::startUIEffect(int) {
    // A second start would take the half-grown scale for the full one.
    if (hasAction(kOpeningTag)) return;
    const Vec2 full = scale();
    setScale(full * .86f);
    setOpacity(90);
    run(Act::together(Act::ease(Act::scaleTo(.22, full), Ease::BackOut), Act::fadeIn(.14)), kOpeningTag);
}

void UIer::playOpenSound() { SoundController::getInstance().playSoundById("ui_open"); }
void UIer::playCloseSound() { SoundController::getInstance().playSoundById("ui_close"); }
