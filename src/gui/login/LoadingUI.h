// Covers the screen while the main scene is made. Also the progress screen of downloads.
#pragma once

#include "core/pop/UIer.h"
#include "core/system/Service.h"

// What the loading screen asks of the main scene.
class SceneReady : public Service<SceneReady> {  // by MainScene
public:
    virtual bool isReady() const = 0;  // the map stands, and the scene's NPCs and elements are known
};

class LoadingUI final : public UIer {
public:
    LoadingUI();

    void start();  // fills the bar; goes when it is full and the scene is ready
    void setPercent(float percent);
    void setTips(std::string_view text);
    void dispose();

protected:
    void entered() override;
    void sizeChanged() override;

private:
    void update();
    float curPercent_ = 0;
    Timer updateTimer_;
};
