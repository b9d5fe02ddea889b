/*
 * Plays the client for the tests. LogWatch collects the log and judges it at the end; Game finds
 * controls by name in the current scene, touches them at a point on the screen as a finger would,
 * and lets time run so that the effects arrive. Changes on the server's side go through the
 * practice server's record of the role.
 */
#include "tests/Game.h"

#include <iostream>

#include "core/message/Message.h"
#include "core/system/App.h"
#include "practice/RoleRecord.h"

// --- The log

LogWatch::LogWatch() {
    Logger::listen([this](Logger::Level level, const std::string& line) { lines_.push_back({level, line}); });
}

LogWatch::~LogWatch() {
    // The listener holds `this`, so it is taken away before lines_ is destroyed.
    Logger::listen({});
    for (const Line& line : lines_)
        if (line.level == Logger::Error && !line.isAskedFor) ADD_FAILURE() << "an error in the log: " << line.text;
    // Comes after the loop, so an error that nobody asked for also brings out the whole log.
    if (!testing::Test::HasFailure()) return;
    for (const Line& line : lines_) std::cerr << "log: " << line.text << "\n";
}

long LogWatch::logged(std::string_view text) {
    return std::ranges::count_if(lines_, [text](Line& line) {
        if (line.text.find(text) == std::string::npos) return false;
        // An assignment, not a comparison: it marks the line as expected and yields true, so the
        // line is counted. A test that provokes an error must therefore ask for it here, or the
        // destructor fails it.
        return line.isAskedFor = true;
    });
}

// --- The game

void Game::start() {
    App::EnterScene("StartScene");
    run(0.5);
    if (isShown("GongGao")) shown("GongGao").parent()->removeFromParent();  // the notice, at the first start only
}

void Game::createRole(std::string_view name) {
    if (!isShown("Button_Enter")) start();
    tap("Button_Enter");
    run(0.4);
    shown<TextField>("InputName").setText(name);
    tap("ButtonCreate");
    run(0.4);
}

void Game::push(std::string_view messages) {
    practice.push(messages);
    run();
}

RoleRecord& Game::record() { return RoleRecord::of(player()); }

void Game::hold(int bid, int64_t count) {
    // Everything is taken first: with 7 in the bag, hold(bid, 3) takes 7 and gives 3, and a count
    // of 0 leaves none.
    if (const int64_t now = record().itemNum(bid)) record().takeItem(bid, now);
    if (count) record().gain({itemOf(bid, count)});
    run();
}

std::string Game::textOf(const Node& node) {
    if (auto* rich = dynamic_cast<const RichText*>(&node)) return rich->plainText();
    auto* label = dynamic_cast<const Label*>(&node);
    return label ? label->text() : "";
}

std::vector<std::string> Game::rows(std::string_view list, std::initializer_list<const char*> labels) {
    std::vector<std::string> all;
    for (const Node* row : shown<ListView>(list).items()) {
        std::string line;
        for (const char* label : labels) {
            const Node* found = row->find(label);
            EXPECT_TRUE(found) << label;
            // A missing label fails the test but adds an empty text, so the other rows are still
            // read.
            line += (line.empty() ? "" : " ") + (found ? textOf(*found) : "");
        }
        all.push_back(line);
    }
    return all;
}

bool Game::isShown(std::string_view name) {
    const Node* found = Stage::scene()->find(name);
    return found && found->isShown();
}

Game::Game(int width) : LocalGame(SOURCE_DIR "/res", width) {
    Message::resetList();
    practice.isChatQuiet = true;
}

std::string Game::toast() { return Message::last(); }
const std::string& Game::scene() { return App::CURRENT_SCENE_NAME(); }

std::string Game::asked() {
    const Node* area = Stage::scene()->find("PanelRichText");
    if (!area || !area->isShown() || area->children().empty()) return "";
    return textOf(*area->children().front());
}

void Game::savePicture(const std::string& file) {
    Stage::draw();
    EXPECT_TRUE(Stage::savePicture(file)) << file;
}

// Where a finger reaches it: in the middle, or where that is covered, beside it.
static Vec2 pointOn(const Node& control) {
    const auto at = [&control](float x, float y) { return control.toScreen({x * control.size().width, y * control.size().height}); };
    // Tries nine points and takes the first where the control itself is hit. On a control of 200 x
    // 100 these begin with (100, 50), (20, 50) and (180, 50). If all are covered, the middle is
    // used anyway.
    for (const float y : {.5f, .1f, .9f})
        for (const float x : {.5f, .1f, .9f})
            if (Stage::hit(at(x, y)) == &control) return at(x, y);
    return at(.5f, .5f);
}

void Game::touch(Node& control) {
    if (!control.isShown()) return;
    // Walks up to the root and scrolls every list on the way to the row that holds the control. A
    // row lies two levels below its ListView, hence the double parent().
    for (Node* item = &control; item->parent(); item = item->parent())
        if (auto* list = dynamic_cast<ListView*>(item->parent()->parent()))
            if (const int at = list->indexOf(*item); at >= 0) list->showItem(static_cast<size_t>(at));
    // Scrolling moves the rows, so the layout is brought up to date before the point is chosen.
    Stage::layOut();
    const Vec2 point = pointOn(control);
    // Only a warning: the touch still goes to whatever lies on top, as with a real finger.
    if (const Node* top = Stage::hit(point); control.isTouchable() && top != &control)
        Logger::warn("the finger meant", control.name(), "and found", top ? top->name() : "nothing");
    for (const auto phase : {Touch::Begin, Touch::End}) Stage::touch(phase, point);
}

void Game::tap(std::string_view name) {
    touch(shown(name));
    run();
}

void Game::tapBeside() {
    Stage::layOut();
    for (const auto phase : {Touch::Begin, Touch::End}) Stage::touch(phase, {5, 5});
    run(0.3);  // another tap there would be a double tap
}
