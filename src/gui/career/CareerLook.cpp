/*
 * Draws what a career turn brings into controls that the calling window provides. One function
 * fills the images and the list of gains for a turn and leaves the figure to the other, which can
 * also be used with just a panel and a row.
 */
#include "gui/career/CareerLook.h"

#include "core/config/CareerConfig.h"
#include "core/config/GameConfig.h"
#include "core/figure/DrawObject.h"
#include "ctrl/role/TransferController.h"
#include "engine/node/Action.h"

void showCareerFigure(Node& panel, const Value& turn) {
    // Clears the former figure and light, so that repeated calls do not pile them up.
    panel.removeChildren();
    auto* light = panel.make<Image>("UIImages/common_taizi_guangxiao.png", Size{640, 640});
    light->bind({});
    light->run(Act::forever(Act::rotateBy(24, 360)));
    auto* figure = panel.add(DrawObject::create(GameConfig::ObjectType::PLAYER));
    figure->set(DrawObjectType::CLOTH, turn["roleId"].toInt());
    figure->set(DrawObjectType::MAINHAND_WEAPON, turn["weaponId"].toInt());
    figure->set(DrawObjectType::OFFHAND_WEAPON, turn["handId"].toInt());
    figure->bind({});
}

void showCareer(UIer& window, int turn) {
    const Value& row = TransferController::getTransferDataBTurn(turn);
    // The image of the turn before stands beside that of this one: turn 3 shows those of 2 and 3.
    window.getControl<Image>("Image_Qian").setPicture("UIImages/" + CareerConfig::getCareerImg(0, turn - 1) + ".png");
    window.getControl<Image>("Image_ZhiYe").setPicture("UIImages/" + CareerConfig::getCareerImg(0, turn) + ".png");
    showCareerFigure(window.getControl("Panel_RenWu"), row);
    // The layout sets how many panels there are; the loop ends at the first missing number. With 2
    // titles and 4 panels, the last 2 are hidden.
    for (size_t i = 0; Node* gain = window.find(fmt::format("Panel_ShouHuo{}", i + 1)); ++i) {
        gain->setVisible(i < row["careerTitle"].size());
        window.getControl<Image>(*gain, "Image_Icon").setPicture(row["careerImage"].at(i).text());
        window.setText(*gain, "Text_Name", row["careerTitle"].at(i).text());
        window.getControl<RichText>(*gain, "Text_Desc").setText(row["careerText"].at(i).text());
    }
}
