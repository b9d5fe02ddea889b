// Draws figures and effects into a picture, to look at them: figures FILE.png [KIND] [DETAIL]. Kinds are below.
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "core/figure/Figure.h"
#include "core/figure/FrameAnimator.h"
#include "core/figure/Models.h"
#include "core/role/RoleModelUtil.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"
#include "engine/ui/Label.h"
#include "engine/ui/Particles.h"

using namespace GameConfig;

namespace {

Node& scene() { return *Stage::scene(); }

void caption(const std::string& text, float x, float y) {
    auto* label = scene().make<Label>(text, 14);
    label->setPosition(x, y);
}

// A dressed player with its feet at a point.
void player(float x, float y, int career, const FigureState& state, int wing = 0, int cloth = 0, int weapon = 0, int charm = 0) {
    // x is the middle of the layer, which is 80 wide, so figure and wings stand at 40 in it and
    // move as one.
    auto* layer = scene().make<Node>(Size{80, 100});
    layer->setPosition(x - 40, y);
    auto* figure = layer->add(Figure::create(), 1);
    figure->setFigure(career);
    // 0 stands for the career's base look, fetched for 11, 10 and 15; large() uses the same
    // numbers as keys.
    figure->setPlayerBody(cloth ? cloth : CareerBaseFashion(career, 11));
    figure->setWeapon(weapon ? weapon : CareerBaseFashion(career, 10));
    figure->setAuxiliary(charm ? charm : CareerBaseFashion(career, 15));
    figure->setFigureState(state);
    figure->setPositionEx({40, 50});
    if (!wing) return;
    auto* wings = layer->add(std::make_unique<WingModel>());
    wings->updateShow(wing);
    wings->play(state);
    wings->setPosition(40, 120);
}

void set(float x, float y, int id, int type, const FigureState& state) {
    auto* figure = scene().add(Figure::create());
    figure->setFigureType(type);
    figure->setFigure(id);
    figure->setFigureState(state);
    // Adds half the height, so that tall and short figures of a row stand on one line.
    figure->setPosition(x, y + figure->size().height / 2);
}

// Shows both careers in eight directions, standing in the upper row and moving in the lower. Wings
// go to the odd directions above and the even ones below, so each career wears all of 20001 to
// 20008 once.
void players() {
    for (int career = 1; career <= 2; ++career)
        for (int d = 0; d < 8; ++d) {
            player(80 + 150.0f * d, career == 1 ? 560.0f : 230.0f, career, {ActionType::FStateStand, d}, d % 2 ? 20001 + d : 0);
            player(80 + 150.0f * d, career == 1 ? 400.0f : 70.0f, career, {ActionType::FStateMove, d}, d % 2 ? 0 : 20001 + d);
        }
}

void fashions() {
    for (int i = 0; i < 24; ++i) {
        // For i = 13 this is career 2 with look 21: body 221, weapon 421 and charm 621, in the
        // second column of the lower row.
        const int career = i / 12 + 1, look = 20 + i % 12;
        player(70 + i % 12 * 104.0f, career == 1 ? 440.0f : 120.0f, career, {ActionType::FStateStand, i % 3}, 0, career * 100 + look,
            200 + career * 100 + look, 400 + career * 100 + look);
    }
}

void actions() {
    constexpr int kActions[] = {4, 7, 8, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22};
    // The second number of the state is the direction, so here career 1 faces 1 and career 2 faces
    // 2.
    for (int i = 0; i < 16; ++i)
        for (int career = 1; career <= 2; ++career)
            player(80 + i % 8 * 155.0f, 575 - i / 8 * 300.0f - (career - 1) * 150, career, {kActions[i], career});
}

void rows(const std::vector<int>& ids, int type, int columns, float dx, float dy, int action = 1) {
    for (size_t i = 0; i < ids.size(); ++i) {
        // Rows fill from the top: with the 10 columns, 128 and 175 of the monsters, i = 13 stands
        // in column 3 of row 1, counted from 0, at x = 128 * 3.5 = 448 and y = 700 - 350 = 350.
        const float x = dx * (0.5f + static_cast<float>(i % columns)), y = 700 - dy * static_cast<float>(i / columns + 1);
        set(x, y, ids[i], type, {action, static_cast<int>(i) % 3});
        caption(std::to_string(ids[i]), x, y - 8);
    }
}

// Both ends count. Ids without a frame configuration are left out, so callers may give a range
// with gaps and use getWithID on the results without a check.
std::vector<int> between(int first, int last) {
    std::vector<int> ids;
    for (int id = first; id <= last; ++id)
        if (FrameConfig::getWithID(id)) ids.push_back(id);
    return ids;
}

void large() {
    for (int career = 1; career <= 2; ++career) {
        auto* model = scene().add(RoleModelUtil::getBigModelByAnimates(career, {}));
        model->setPosition(career == 1 ? 180.0f : 480.0f, 330);
        // For career 1 these are 322, 121 and 523, built as in fashions from the looks 22, 21 and
        // 23.
        model = scene().add(
            RoleModelUtil::getBigModelByAnimates(career, {{10, career * 100 + 222}, {11, career * 100 + 21}, {15, career * 100 + 423}}));
        model->set(DrawObjectType::WING, 20200 + career);
        model->setPosition(career == 1 ? 800.0f : 1110.0f, 330);
    }
}

void riders() {
    // On the first eight mounts the figure rides, one in each direction; on the last four it
    // stands.
    for (int i = 0; i < 12; ++i) {
        const int mount = 21001 + i, direction = i % 8;
        const bool stands = i >= 8;
        auto* layer = scene().make<Node>(Size{80, 100});
        layer->setPosition(60 + i % 6 * 205.0f, i < 6 ? 420.0f : 90.0f);
        auto* model = layer->add(std::make_unique<GameModel>(mount), -3);
        model->play({i % 2 ? ActionType::FStateMove : ActionType::FStateStand, direction});
        model->setPosition(40, stands ? 180 : 165);
        // A mount may have a second model under its id + 100. Its order 3, against 1 for the
        // figure and -3 for the mount, puts the figure between the two.
        if (!stands && FrameConfig::getWithID(mount + 100)) {
            auto* head = layer->add(std::make_unique<GameModel>(mount + 100), 3);
            head->play({i % 2 ? ActionType::FStateMove : ActionType::FStateStand, direction});
            head->setPosition(40, 165);
        }
        auto* figure = layer->add(Figure::create(), 1);
        figure->setFigure(1 + i % 2);
        figure->setWeapon(CareerBaseFashion(1 + i % 2, 10));
        figure->setFigureState({stands ? ActionType::FStateStand
                : i % 2                ? ActionType::FStateHorseMove
                                       : ActionType::FStateHorseStand,
            direction});
        figure->setPositionEx({40, 50.0f + (stands ? 20 : 40)});
    }
}

void effects(double seconds) {
    int i = 0;
    for (int id : between(3000, 9999)) {
        if (!FrameConfig::getWithID(id)->path.starts_with("effect/")) continue;
        auto* effect = scene().add(FrameAnimator::create(id));
        // Shrinks to fit 84 but never enlarges: 168 by 120 gets 0.5, 40 by 30 stays at 1.
        const float scale = std::min(1.0f, 84 / std::max(effect->size().width, effect->size().height));
        effect->setScale(scale);
        effect->setPosition(46 + i % 14 * 91.0f, 670 - i / 14 * 116.0f);
        effect->play({.loop = 1});
        caption(std::to_string(id), 46 + i % 14 * 91.0f, 616 - i / 14 * 116.0f);
        ++i;
    }
    // Runs its own time, about 18 steps for 0.3 seconds; main therefore leaves this kind out of
    // its steps.
    for (double t = 0; t < seconds; t += 1.0 / 60) Stage::step(1.0 / 60);
}

void particles() {
    int i = 0;
    for (const char* kind : {"snow", "petal", "leaf", "mist"}) {  // weather, each in a quarter
        auto* frame = scene().make<Node>(Size{630, 350});
        frame->setPosition(5 + i % 2 * 640.0f, 365 - i / 2 * 360.0f);
        frame->setClipping(true);
        auto* weather = frame->make<Particles>(kind);
        weather->setPosition(315, std::string(kind) == "mist" ? 175 : 350);
        weather->play(true);
        weather->fill();
        ++i;
    }
    for (const char* kind : {"spark", "ember", "firefly", "bubble"}) {
        auto* source = scene().make<Particles>(kind);
        source->setSize(60, 60);
        // i goes on from the first loop, where it ended at 4, so the sources stand at 90, 410, 730
        // and 1050.
        source->setPosition(90 + (i - 4) * 320.0f, 40);
        source->play(true);
        source->fill();
        ++i;
    }
}

}  // namespace

int main(int count, char** words) {
    const std::string kind = count > 2 ? words[2] : "players";
    const int detail = count > 3 ? std::atoi(words[3]) : 1;
    // Gives 2 for a wrong call, as for an unknown kind below; 1 means that the stage or the
    // picture failed.
    if (count < 2)
        return std::puts(
                   "figures FILE.png [players | fashions | actions | monsters | npcs | things | pets | riders | large | effects | "
                   "particles] [DETAIL]"),
               2;
    Files::setSearchPaths({SOURCE_DIR "/res/"});
    // detail only multiplies the pixels: 2 gives 2560 by 1440, while everything is still placed in
    // 1280 by 720.
    if (!Stage::open({1280 * detail, 720 * detail})) return 1;
    Stage::setScene(std::make_unique<Node>());
    struct Ground : Node {
        void build(Mesh& mesh) override { mesh.area({0, 0, 1280, 720}, {112, 146, 100}, {138, 170, 118}); }
    };
    // Made first, so that what follows is drawn over it.
    scene().make<Ground>();
    if (kind == "players") players();
    else if (kind == "fashions") fashions();
    else if (kind == "actions") actions();
    else if (kind == "monsters") rows(between(35001, 35999), ObjectType::MONSTER, 10, 128, 175);
    else if (kind == "npcs") rows(between(10501, 10999), ObjectType::NPC, 10, 128, 200);
    else if (kind == "things") rows(between(8501, 8599), ObjectType::ELEM, 10, 128, 170);
    else if (kind == "pets") rows(between(22101, 22199), ObjectType::PET, 6, 200, 200);
    else if (kind == "riders") riders();
    else if (kind == "large") large();
    else if (kind == "effects") effects(0.3);
    else if (kind == "particles") particles();
    else return 2;
    if (kind != "effects")
        for (int i = 0; i < 17; ++i) Stage::step(1.0 / 60);
    return Stage::savePicture(words[1]) ? 0 : 1;
}
