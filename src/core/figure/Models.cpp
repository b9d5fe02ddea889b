/*
 * Keeps wings and mounts in step with the body and at the right depth around it. A mount makes its
 * front part as a second node in the same parent and hands it the same set changes and states;
 * place, scale and opacity the front part fetches by itself.
 */
#include "core/figure/Models.h"

#include "core/system/GetConfig.h"

namespace {

constexpr int kWingBehind = -2, kWingBefore = 2, kMountBefore = 3;  // the body has 1
constexpr int kFrontSets = 100;  // the part before the rider: the mount's frame set plus this

bool fromBehind(int direction) { return direction >= GameConfig::ActionDir::FDirLeftAndUp; }

}  // namespace

GameModel::GameModel(int resId) {
    setFigureType(GameConfig::ObjectType::MOUNT);
    if (resId) setFigure(resId);
}

void WingModel::play(const FigureState& state) {
    GameModel::play(state);
    // The state has to be set first, as the depth follows from the direction that it brings.
    setZ(fromBehind(getCurDir()) ? kWingBefore : kWingBehind);
}

// Follows the mount in everything, and ends with it.
class MountModel::Front final : public GameModel {
public:
    explicit Front(MountModel& mount) : mount_(&mount) {}

protected:
    void prepare() override {
        if (!mount_ || mount_->parent() != parent()) return;
        setPosition(mount_->position());
        setScale(mount_->scale());
        setOpacity(mount_->isVisible() ? mount_->opacity() : 0);
    }
    void step(double elapsed) override {
        // The mount has gone, so this node goes too; nothing may touch it after that.
        if (!mount_) return removeFromParent();
        GameModel::step(elapsed);
    }

private:
    Weak<MountModel> mount_;
};

MountModel::MountModel(int mountId, Node& parent) {
    // Made before updateShow, which also gives the front part its frame set.
    front_ = parent.add(std::make_unique<Front>(*this), kMountBefore);
    updateShow(mountId);
}

void MountModel::updateShow(int mountId) {
    const int resId = GetConfig("mount")["mountData"][mountId]["resId"].toInt();
    setFigure(resId);
    const int front = resId + kFrontSets;
    if (front_) front_->setFigure(resId && FrameConfig::getWithID(front) ? front : 0);
}

void MountModel::play(const FigureState& state) {
    GameModel::play(state);
    if (front_) front_->setFigureState(state);
}
