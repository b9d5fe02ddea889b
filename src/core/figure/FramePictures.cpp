/*
 * Keeps the pictures of frame sets and draws the one that a clock and a facing call for.
 * FramePictures::of() shares one object among the users of a set, and its constructor turns the
 * frames into shots, each with a slot per view. picture() fills a slot when it is first wanted,
 * from a file or by FrameStandIns, and the picture arrives later. Until then FrameView::draw()
 * goes on showing the last one it had. Effects without files skip all this and are drawn straight
 * from the clock.
 */
#include "core/figure/FramePictures.h"

#include <cmath>
#include <unordered_map>
#include <unordered_set>

#include "core/figure/FrameStandIns.h"
#include "engine/base/Logger.h"
#include "engine/host/Files.h"
#include "engine/host/TestAndroid.h"
#include "engine/node/Stage.h"

namespace {

constexpr int kViews[] = {0, 1, 2, 6, 7};  // the directions that can have pictures of their own
// Directions 3, 4 and 5 borrow the views of 1, 0 and 7, which draw() then mirrors.
constexpr int kViewOf[] = {0, 1, 2, 1, 0, 4, 3, 4};  // the place in kViews that shows a direction
constexpr size_t kKept = 40;  // sets that stay ready though nobody plays them

std::string fileOf(const std::string& folder, int view, int frame) {
    return folder + "/" + std::to_string(view) + "_" + std::to_string(frame) + ".png";
}

struct Cache {
    int screen = -1;  // the pictures end with the screen that made them
    std::unordered_map<int64_t, std::weak_ptr<FramePictures>> sets;
    std::vector<std::shared_ptr<FramePictures>> kept;  // the newest last
};

}  // namespace

double FrameClock::phase() const {
    const double length = action ? action->seconds() : 0;
    if (length <= 0) return 0;
    // At 2.0 s a loop of 0.8 s is 0.4 s into its round, so the phase is 0.5; a single play stops
    // at 1.
    return loop ? std::fmod(time, length) / length : std::min(time / length, 1.0);
}

int FrameClock::frame() const {
    const int count = action ? static_cast<int>(action->frame.size()) : 0;
    // The small addition keeps rounding from showing the frame before. With six frames, phase 0.5
    // gives frame 3, and phase 1 is held at 5. No frames give 0.
    return std::max(0, std::min(static_cast<int>(phase() * count + 1e-6), count - 1));
}

bool FrameClock::advance(double elapsed) {
    time += elapsed;
    // A looping clock is never over; one without an action is over at once. The tolerance takes up
    // the rounding of many added steps.
    return !loop && (!action || time > action->seconds() - 1e-9);
}

std::shared_ptr<FramePictures> FramePictures::of(int id, bool grey) {
    static Cache cache;
    // A new screen empties the cache, so sets are built afresh for it.
    if (cache.screen != Pictures::screen()) cache = {Pictures::screen(), {}, {}};
    // Plain and grey pictures are separate entries: id 5 has keys 10 and 11. The entry is weak, so
    // it alone keeps no set alive.
    auto& entry = cache.sets[int64_t(id) * 2 + grey];
    auto found = entry.lock();
    if (!found) {
        const FrameSet* set = FrameConfig::getWithID(id);
        if (!set) {
            static std::unordered_set<int> told;
            if (told.insert(id).second) Logger::warn("no frame set", id);
            return nullptr;
        }
        entry = found = std::make_shared<FramePictures>(id, *set, grey);
    }
    // What was played last stays ready for the next one of its kind.
    auto at = std::find(cache.kept.begin(), cache.kept.end(), found);
    // Moves the set to the newest place. The one dropped below is thus the longest unused, and
    // views that still hold it keep it alive.
    if (at != cache.kept.end()) std::rotate(at, at + 1, cache.kept.end());
    else cache.kept.push_back(found);
    if (cache.kept.size() > kKept) cache.kept.erase(cache.kept.begin());
    return found;
}

FramePictures::FramePictures(int id, const FrameSet& set, bool grey) : id_(id), set_(set), grey_(grey) {
    // One frame stands for the whole set: the first of the first action that has any. Bit v of
    // files_ means that kViews[v] has files, so files for views 0 and 1 alone give 3.
    for (const FrameAction& action : set_.actions)
        if (!action.frame.empty()) {
            for (size_t v = 0; v < std::size(kViews); ++v)
                if (Files::exists(fileOf(set_.path, kViews[v], action.frame[0]))) files_ |= 1u << v;
            break;
        }
    effect_ = !files_ && FrameStandIns::isEffect(set_.path);
    if (effect_) return;
    std::unordered_map<int, int> byFrame;
    for (size_t a = 0; a < set_.actions.size(); ++a) {
        const FrameAction& action = set_.actions[a];
        std::vector<int>& order = order_.emplace_back();
        const size_t first = shots_.size();
        for (size_t i = 0; i < action.frame.size(); ++i) {
            // One number is one file in all actions; what is drawn by code differs with the action.
            const int frame = action.frame[i];
            if (files_) {
                const auto [at, added] = byFrame.try_emplace(frame, static_cast<int>(shots_.size()));
                if (added) shots_.push_back({frame, 0, 0});
                order.push_back(at->second);
            } else {
                // Drawn frames that repeat in a row share one shot: 1, 1, 2 makes two shots, used
                // in the order 0, 0, 1.
                if (i == 0 || frame != action.frame[i - 1]) shots_.push_back({frame, static_cast<int>(a) + 1, 0});
                order.push_back(static_cast<int>(shots_.size()) - 1);
            }
        }
        const size_t count = shots_.size() - first;
        for (size_t i = 0; i < count && !files_; ++i)
            shots_[first + i].phase = static_cast<float>(i) / static_cast<float>(action.loop ? count : std::max<size_t>(count - 1, 1));
    }
    // Must keep this size from now on: load() gives references to single slots to callbacks that
    // run later.
    slots_.resize(shots_.size() * std::size(kViews));
}

Size FramePictures::size() const {
    if (effect_) return FrameStandIns::effectSize(id_);
    return set_.size ? Size{set_.size->pixW, set_.size->pixH} : Size{80, 100};
}

const FramePicture& FramePictures::picture(const FrameAction* action, int frame, int direction) {
    static const FramePicture none;
    // The index comes from the address, so the action has to be one of this set's own.
    const ptrdiff_t which = action - set_.actions.data();
    if (which < 0 || which >= static_cast<ptrdiff_t>(order_.size()) || frame < 0 || frame >= static_cast<int>(order_[which].size()))
        return none;
    int view = kViewOf[direction >= 0 && direction < 8 ? direction : 1];
    if (files_) {
        // The nearest view that has files.
        static constexpr int kInstead[][5] = {{0, 1, 2, 4, 3}, {1, 0, 2, 4, 3}, {2, 1, 0, 4, 3}, {3, 4, 0, 1, 2}, {4, 3, 0, 1, 2}};
        // An action with dir 1 shows view 1 for all facings if that view has files.
        if (action->dir == 1 && files_ & 2) view = 1;
        else
            view = *std::find_if(std::begin(kInstead[view]), std::end(kInstead[view]), [this](int other) { return files_ & (1u << other); });
    }
    const int shot = order_[which][frame];
    Slot& slot = slots_[shot * std::size(kViews) + view];
    // Each slot is asked for once. For drawn pictures one view paints one at a time; a slot
    // refused meanwhile stays unasked and gets its turn at a later call.
    if (!slot.asked && !(painting_ & 1u << view)) slot.asked = true, load(slot, shots_[shot], view);
    return slot;
}

void FramePictures::load(Slot& slot, const Shot& shot, int view) {
    if (files_) {
        const std::string file = fileOf(set_.path, kViews[view], shot.frame);
        TestAndroid::TEST_ANIMATION_CACHE_PATH.insert(file);
        Pictures::load(*this, file, grey_, [&slot](PictureRef picture) {
            // Centres the picture: 100 by 60 lies at -50, -30. The size is read before the picture
            // is moved away.
            slot.at = {-picture->size.width / 2, -picture->size.height / 2, picture->size.width, picture->size.height};
            slot.picture = std::move(picture);
        });
        return;
    }
    FrameStandIns::Job job{id_, set_.path, size(), shot.action, shot.phase, kViews[view], std::clamp(Stage::pixelScale(), 1.0f, 2.0f)};
    // Shared by both callbacks: the painting fills in the place, and the second one copies it into
    // the slot.
    auto at = std::make_shared<Rect>();
    painting_ |= 1u << view;
    Pictures::paint(
        *this, grey_, [job, at] { return FrameStandIns::paint(job, *at); },
        [this, &slot, view, at](PictureRef picture) {
            painting_ &= ~(1u << view);
            slot.at = *at;
            slot.picture = std::move(picture);
        });
}

bool FramePictures::isReady(const FrameAction* action, int direction) {
    if (!files_) return true;  // what is drawn by code comes when it is seen
    bool ready = true;
    // Does not stop at the first missing frame, because asking is what starts the loading of the
    // others.
    for (int i = 0; i < static_cast<int>(action->frame.size()); ++i) ready &= picture(action, i, direction).picture != nullptr;
    return ready;
}

bool FrameView::draw(Mesh& mesh, const FrameClock& clock, int direction, Vec2 middle) {
    // True means that nothing is left to wait for, so an empty view does not keep its owner
    // redrawing.
    if (!pictures_ || !clock.action || clock.action->frame.empty()) return true;
    if (pictures_->isEffect()) {
        FrameStandIns::drawEffect(
            mesh, pictures_->id(), static_cast<float>(clock.phase()), static_cast<float>(clock.time), middle, pictures_->isGrey());
        return true;
    }
    const FramePicture& wanted = pictures_->picture(clock, direction);
    const bool ready = wanted.picture != nullptr;
    // The mirroring is remembered with the picture, so an old one keeps its own facing until the
    // new one is there.
    if (ready) last_ = &wanted, mirrored_ = direction >= 3 && direction <= 5;
    if (last_) {
        const Rect& at = last_->at;
        // Mirrored about the middle: with the middle at 100, a picture from 70 to 120 comes to lie
        // from 80 to 130. The negative width reads it from right to left.
        if (mirrored_) mesh.quad(*last_->picture, {middle.x - at.x - at.width, middle.y + at.y, at.width, at.height}, {}, {1, 0, -1, 1});
        else mesh.quad(*last_->picture, {middle.x + at.x, middle.y + at.y, at.width, at.height});
    }
    return ready;
}
