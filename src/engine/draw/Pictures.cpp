/*
 * Turns picture files and bitmaps drawn by code into textures, shared by path in `held`. What is
 * missing there is decoded at once or by a worker thread; the workers touch only bitmaps, and
 * step() later makes the textures and calls the handlers on the thread that calls it. Small
 * bitmaps go into rows of shared pages, larger ones get a texture of their own, and a picture's
 * `place` gives the room back when its last holder lets go. close() has to end the workers, raise
 * `screens` and empty the shared state in that order.
 */
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <unordered_map>

#include <SDL_image.h>

#include "engine/base/Logger.h"
#include "engine/draw/Picture.h"
#include "engine/draw/StandIn.h"
#include "engine/host/Files.h"
#include "engine/node/Stage.h"

namespace {

constexpr int kPage = 2048;  // side of an atlas page
constexpr int kLargest = 640;  // what is longer gets a texture of its own
constexpr int kReadable = 8192;  // a file's picture with a longer side is refused

// One shared texture, filled in rows of about the same height. What a picture leaves is free at once.
struct Page {
    struct Gap {
        int x, width;
    };
    struct Row {
        int y, height;
        std::vector<Gap> gaps{{0, kPage}};  // from left to right
        bool isEmpty() const { return !gaps.empty() && gaps[0].width == kPage; }
    };
    SDL_Texture* texture;
    std::vector<Row> rows{{0, kPage}};  // from top to bottom, the whole page

    // Nothing when there is no room. A row in use is better than a part of an empty one.
    std::optional<SDL_Point> place(int w, int h) {
        const auto fits = [w](const Gap& gap) { return gap.width >= w; };
        // An empty row costs 2048 more, so a fitting row in use wins over it; otherwise the one of
        // least height wins. A row in use must not be much too high: for h = 22 it may have up to
        // 22 * 3 / 2 + 4 = 37 lines.
        const auto cost = [](const Row& row) { return row.height + (row.isEmpty() ? kPage : 0); };
        auto best = rows.end();
        for (auto row = rows.begin(); row != rows.end(); ++row)
            if (row->height >= h && (row->isEmpty() || row->height <= h * 3 / 2 + 4) && (best == rows.end() || cost(*row) < cost(*best)) &&
                std::ranges::any_of(row->gaps, fits))
                best = row;
        if (best == rows.end()) return {};
        // Only the height asked for is taken from an empty row; the rest stays below it as an
        // empty row of its own. insert() can move the rows, so `best` is set anew from its result.
        if (best->isEmpty() && best->height > h) {
            best = rows.insert(best, Row{best->y, h});
            best[1].y += h;
            best[1].height -= h;
        }
        const auto gap = std::ranges::find_if(best->gaps, fits);
        const SDL_Point at{gap->x, best->y};
        gap->x += w;
        gap->width -= w;
        if (!gap->width) best->gaps.erase(gap);
        return at;
    }

    // `at` and `w` must be what place() returned and was asked for, as the row is found by its
    // exact y. With gaps {0, 10} and {40, 2008}, leaving x = 10 with w = 30 puts {10, 30} between
    // them, and the two joins make it {0, 2048}: the row is empty again and joins empty
    // neighbours.
    void leave(SDL_Point at, int w) {
        const auto row = std::ranges::find(rows, at.y, &Row::y);
        const auto next = std::ranges::find_if(row->gaps, [at](const Gap& gap) { return gap.x > at.x; });
        join(row->gaps, row->gaps.insert(next, {at.x, w}), &Gap::width, [](const Gap& a, const Gap& b) { return a.x + a.width == b.x; });
        if (row->isEmpty()) join(rows, row, &Row::height, [](const Row& a, const Row& b) { return a.isEmpty() && b.isEmpty(); });
    }
    template <class Part>
    static void join(std::vector<Part>& parts, typename std::vector<Part>::iterator at, int Part::*length, auto belong) {
        // The right neighbour goes first: erasing it leaves `at` valid, while joining to the left
        // erases `at` itself.
        if (at + 1 != parts.end() && belong(*at, at[1])) (*at).*length += at[1].*length, parts.erase(at + 1);
        if (at != parts.begin() && belong(at[-1], *at)) at[-1].*length += (*at).*length, parts.erase(at);
    }
};

struct Decoded {
    Bitmap bitmap;
    Insets insets;
    bool standIn = false;
    std::string_view words = {};
};

std::vector<std::shared_ptr<Page>> pages;
std::unordered_map<std::string, PictureRef> held;
int screens = 0, reloads = 0;

std::string keyOf(std::string_view path, bool grey) { return (grey ? "~" : "") + std::string(path); }

SDL_Texture* makeTexture(int w, int h) {
    SDL_Texture* texture = SDL_CreateTexture(Stage::renderer(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, w, h);
    if (!texture) Logger::error("no texture of", w, h, SDL_GetError());
    return texture;
}

// The weights add up to 256, so white stays 255 after the shift; alpha is left alone.
void makeGrey(Bitmap& bitmap) {
    for (Color& c : bitmap.pixels) c.r = c.g = c.b = static_cast<uint8_t>((c.r * 77 + c.g * 151 + c.b * 28) >> 8);
}

Decoded decode(const std::string& path, const std::string& file, bool grey) {
    Decoded out;
    if (!file.empty())
        if (SDL_Surface* read = IMG_Load(file.c_str())) {
            SDL_Surface* surface = read->w <= kReadable && read->h <= kReadable ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0)
                                                                                : nullptr;
            if (surface) {
                out.bitmap = Bitmap(surface->w, surface->h);
                for (int y = 0; y < surface->h; ++y)
                    std::copy_n(reinterpret_cast<const Color*>(static_cast<const uint8_t*>(surface->pixels) + size_t(y) * surface->pitch),
                        surface->w, &out.bitmap.at(0, y));
                SDL_FreeSurface(surface);
            }
            SDL_FreeSurface(read);
        }
    if (out.bitmap.empty()) {
        StandIn painted = paintStandIn(path);
        out = {std::move(painted.bitmap), painted.insets, true, painted.words};
    }
    if (grey) makeGrey(out.bitmap);
    return out;
}

// What a PNG or JPEG file says of its size; nothing for other files.
SDL_Point statedSize(std::string_view bytes) {
    // Reads big-endian and takes bytes past the end as zero, so a cut-off header is not read out
    // of bounds. Four bytes with the top bit set come out negative, which isPicture() refuses.
    const auto number = [&](size_t at, int length) {
        uint32_t value = 0;
        for (size_t i = at; i < at + static_cast<size_t>(length); ++i)
            value = value << 8 | (i < bytes.size() ? static_cast<uint8_t>(bytes[i]) : 0);
        return static_cast<int>(value);
    };
    if (bytes.starts_with("\x89PNG\r\n\x1a\n")) return {number(16, 4), number(20, 4)};
    if (!bytes.starts_with("\xff\xd8")) return {};
    // Steps from segment to segment: two bytes of marker plus the stated length, so a segment at 2
    // with length 16 leads to 20. The length includes its own two bytes, so less than 2 is taken
    // as 2.
    for (size_t at = 2; at + 9 < bytes.size() && number(at, 1) == 0xff; at += 2 + static_cast<size_t>(std::max(number(at + 2, 2), 2))) {
        const int part = number(at + 1, 1);  // the frame's head: 0xc0 to 0xcf but for three of them
        if (part >= 0xc0 && part <= 0xcf && part != 0xc4 && part != 0xc8 && part != 0xcc) return {number(at + 7, 2), number(at + 5, 2)};
    }
    return {};
}

// The copy shares `place` with what add() made, so its room in the atlas stays taken. It makes
// textures, so it belongs to the thread that draws.
std::shared_ptr<Picture> make(const Decoded& decoded) {
    auto picture = std::make_shared<Picture>(*Pictures::add(decoded.bitmap));
    picture->insets = decoded.insets;
    picture->standIn = decoded.standIn;
    picture->words = decoded.words;
    return picture;
}

std::shared_ptr<Picture> unpainted(const std::string& path, bool grey) {
    auto picture = std::make_shared<Picture>();
    picture->size = standInSize(path);
    picture->standIn = true;
    // Runs at the first seen() and keeps the result in the lambda itself, so later looks get the
    // same picture without painting it again.
    picture->paint = [path, grey, painted = PictureRef()]() mutable -> const Picture& {
        if (!painted) painted = make(decode(path, "", grey));
        return *painted;
    };
    return picture;
}

PictureRef keep(const std::string& key, std::string_view path, PictureRef picture) {
    if (picture->standIn) Logger::debug("图片缺失，以代用图显示:", path);
    return held[key] = std::move(picture);
}

Bitmap paint(const std::function<Bitmap()>& painter, bool grey) {
    Bitmap bitmap = painter();
    if (grey) makeGrey(bitmap);
    return bitmap;
}

// Decodes in the background, in the order of the requests.
class Decoder {
public:
    struct Request {
        Life life;
        std::function<void(PictureRef)> handler;
    };
    struct Job {
        std::string path, file;
        bool grey;
        std::vector<Request> requests;
        std::function<Bitmap()> painter = {};  // instead of a file
        Decoded decoded = {};

        bool isOver() const {
            return std::ranges::all_of(requests, [](const Request& request) { return request.life.over(); });
        }
        void hand(const PictureRef& picture) const {
            for (const Request& request : requests)
                if (!request.life.over()) request.handler(picture);
        }
    };
    Decoder() : thread_([this] { work(); }) {}
    // The worker finishes the job in hand before it sees `ending_`, so this can wait for one
    // decoding. Jobs still waiting are dropped without a call to their handlers.
    ~Decoder() {
        {
            std::lock_guard lock(mutex_);
            ending_ = true;
        }
        wake_.notify_one();
        thread_.join();
    }
    void add(Job job) {
        {
            std::lock_guard lock(mutex_);
            // The same file and colouring asked for twice while waiting is decoded once, with both
            // handlers on one job. Painters can't be compared, so each gets its own job. A job
            // being decoded has already left `waiting_`; asking again then makes a second one, for
            // which step() looks into `held` first.
            const auto same = std::ranges::find_if(
                waiting_, [&](const Job& other) { return !job.painter && other.path == job.path && other.grey == job.grey; });
            if (same != waiting_.end()) return same->requests.push_back(std::move(job.requests[0]));
            waiting_.push_back(std::move(job));
        }
        wake_.notify_one();
    }
    // Drops what nobody waits for any more, too.
    std::deque<Job> takeDone() {
        std::lock_guard lock(mutex_);
        std::erase_if(waiting_, [](const Job& job) { return job.isOver(); });
        // All that is finished moves out under the lock, so the handlers run later without it and
        // may ask for more pictures.
        return std::exchange(done_, {});
    }
    size_t waiting() {
        std::lock_guard lock(mutex_);
        return waiting_.size();
    }

private:
    void work() {
        std::unique_lock lock(mutex_);
        while (true) {
            wake_.wait(lock, [this] { return ending_ || !waiting_.empty(); });
            if (ending_) return;
            Job job = std::move(waiting_.front());
            waiting_.pop_front();
            lock.unlock();
            if (job.painter) job.decoded.bitmap = paint(job.painter, job.grey);
            else job.decoded = decode(job.path, job.file, job.grey);
            lock.lock();
            done_.push_back(std::move(job));
        }
    }
    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<Job> waiting_, done_;
    bool ending_ = false;
    // Declared last, so that the mutex, the queues and `ending_` exist before the worker starts to
    // use them.
    std::thread thread_;
};
std::unique_ptr<Decoder> decoder, painters;  // files don't wait for what is drawn

}  // namespace

PictureRef Pictures::add(const Bitmap& bitmap) {
    auto picture = std::make_shared<Picture>();
    const int w = std::max(bitmap.width, 1), h = std::max(bitmap.height, 1);
    picture->size = {static_cast<float>(w), static_cast<float>(h)};
    if (bitmap.empty()) return picture;

    if (std::max(w, h) > kLargest) {
        picture->texture = makeTexture(w, h);
        if (picture->texture) SDL_UpdateTexture(picture->texture, nullptr, bitmap.pixels.data(), w * 4);
        // The deleter runs for a null texture too, hence the test. After close() `screens`
        // differs, and the texture is no longer destroyed from here.
        picture->place = std::shared_ptr<void>(picture->texture, [made = screens](void* texture) {
            if (texture && made == screens && Stage::isOpen()) SDL_DestroyTexture(static_cast<SDL_Texture*>(texture));
        });
        return picture;
    }

    std::shared_ptr<Page> page;
    std::optional<SDL_Point> at;
    // Tries the pages in order and opens a new one only after the last. This ends, because at most
    // 640 + 2 points a side fit into an empty page of 2048.
    for (size_t i = 0; !at; ++i) {
        if (i == pages.size()) pages.push_back(std::make_shared<Page>(makeTexture(kPage, kPage)));
        page = pages[i];
        at = page->place(w + 2, h + 2);
    }
    // A border that repeats the edge keeps neighbours out when the picture is scaled.
    Bitmap bordered(w + 2, h + 2);
    for (int j = 0; j < h + 2; ++j)
        for (int i = 0; i < w + 2; ++i) bordered.at(i, j) = bitmap.at(std::clamp(i - 1, 0, w - 1), std::clamp(j - 1, 0, h - 1));
    const SDL_Rect area{at->x, at->y, w + 2, h + 2};
    if (page->texture) SDL_UpdateTexture(page->texture, &area, bordered.pixels.data(), (w + 2) * 4);

    picture->texture = page->texture;
    picture->uv = {(at->x + 1) / float(kPage), (at->y + 1) / float(kPage), w / float(kPage), h / float(kPage)};
    // There is no object behind this pointer, only its deleter, which frees the room. It holds the
    // page, so the page outlives `pages` while a picture still lies in it.
    picture->place = std::shared_ptr<void>(nullptr, [page, at = *at, w](void*) { page->leave(at, w + 2); });
    return picture;
}

const PictureRef& Pictures::white() {
    // The caller gets a reference into the map, so reload() and the sweep in removeUnused() spare
    // this entry.
    PictureRef& white = held["white"];
    if (!white) white = add(Bitmap(2, 2, {255, 255, 255, 255}));
    return white;
}

PictureRef Pictures::get(std::string_view path, bool grey) {
    const std::string key = keyOf(path, grey);
    if (auto found = held.find(key); found != held.end()) return found->second;
    const std::string name(path), file = Files::fullPath(path);
    return keep(key, path, file.empty() ? unpainted(name, grey) : make(decode(name, file, grey)));
}

void Pictures::load(Owner& owner, std::string path, bool grey, std::function<void(PictureRef)> handler) {
    auto found = held.find(keyOf(path, grey));
    if (found != held.end()) return handler(found->second);
    if (!Stage::loadsInBackground()) return handler(get(path, grey));
    if (!decoder) decoder = std::make_unique<Decoder>();
    std::string file = Files::fullPath(path);
    decoder->add({std::move(path), std::move(file), grey, {{owner.life(), std::move(handler)}}});
}

void Pictures::paint(Owner& owner, bool grey, std::function<Bitmap()> painter, std::function<void(PictureRef)> handler) {
    if (!Stage::loadsInBackground()) return handler(add(::paint(painter, grey)));
    if (!painters) painters = std::make_unique<Decoder>();
    painters->add({"", "", grey, {{owner.life(), std::move(handler)}}, std::move(painter)});
}

// Textures are made here, not on the workers. Jobs whose askers are all gone take no room in the
// atlas.
void Pictures::step() {
    if (painters)
        for (auto& job : painters->takeDone())
            if (!job.isOver()) job.hand(add(job.decoded.bitmap));
    if (!decoder) return;
    for (auto& job : decoder->takeDone()) {
        if (job.isOver()) continue;
        const std::string key = keyOf(job.path, job.grey);
        // The picture may have come in by get() or an earlier job in the meantime; then that one
        // is handed out, so that all share it.
        auto found = held.find(key);
        job.hand(found != held.end() ? found->second : keep(key, job.path, make(job.decoded)));
    }
}

void Pictures::forget(std::string_view path) {
    held.erase(keyOf(path, false));
    held.erase(keyOf(path, true));
}

void Pictures::reload() {
    std::erase_if(held, [](const auto& entry) { return entry.first != "white"; });
    ++reloads;
}

void Pictures::removeUnused() {
    // A count of 1 means that the map is the only holder left.
    std::erase_if(held, [](const auto& entry) { return entry.second.use_count() == 1 && entry.first != "white"; });
}

void Pictures::removeUnused(std::string_view path) {
    for (bool grey : {false, true})
        if (auto found = held.find(keyOf(path, grey)); found != held.end() && found->second.use_count() == 1) held.erase(found);
}

bool Pictures::isPicture(std::string_view bytes, int longest) {
    const SDL_Point size = statedSize(bytes);
    if (size.x < 1 || size.y < 1 || size.x > longest || size.y > longest) return false;
    SDL_Surface* read = IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1);
    SDL_FreeSurface(read);
    return read != nullptr;
}

void Pictures::close() {
    decoder.reset();
    painters.reset();
    // Before the clearing below: the deleters of large pictures compare this number and then leave
    // their textures alone.
    ++screens;
    held.clear();
    pages.clear();
}

int Pictures::screen() { return screens + reloads; }

std::string Pictures::report() {
    return fmt::format("{} pictures, {} atlas pages, {} to be loaded, {} to be painted", held.size(), pages.size(),
        decoder ? decoder->waiting() : 0, painters ? painters->waiting() : 0);
}
