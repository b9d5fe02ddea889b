// Follows the server's scene messages, and knows who may attack whom.
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/figure/Role.h"
#include "core/pop/AskOnce.h"
#include "core/system/Session.h"

namespace msg {
// Names are enough here because the handlers take the messages by reference; the full types come
// from scene.pb.h in the .cpp.
class s10300;
class s10301;
class s10302;
class s10303;
class s10304;
class s10306;
class s10307;
class s10308;
class s10309;
class s10310;
class s10311;
class s10312;
class s10313;
class s10315;
class s10316;
class s10318;
class s10319;
class s10320;
class s10321;
class s10324;
class s10325;
class s10326;
class s10327;
class s10328;
class s10329;
class s10330;
class s10331;
class s10336;
class s10340;
class s10341;
class s10342;
class s10343;
class s10351;
class s10352;
class s10353;
class s10354;
class s10449;
class s11105;
}
class MainScene;
class Player;

// Methods starting with c send requests, and the private ones starting with s take the server's
// messages, registered in the constructor. A request returns before its answer is there, so
// results have to be read from the state or from events later.
class SceneController final : public Ctrl<SceneController> {
public:
    SceneController();
    // Until this is called no scene loads; an entry that came earlier is kept.
    void init(MainScene& scene);

    int sceneMode = -1, sceneBid = 0;  // GameConfig::SceneMode and map id; before the first scene -1 and 0
    // The constructor replaces this 15 by the stored or usual number.
    int scenePlayerCount = 15;  // other players are no longer added from this many on
    static constexpr int scenePlayerCountMax = 30;
    struct Attacker {
        bool isCounterAtk = false;
        int64_t rid = 0;
        std::string srv_id, name;
        int career = 0, career_sub = 0;
        int64_t time = 0;
    };
    std::deque<Attacker> counterAtkList;  // the newest first

    void c10302();
    void c10306(Cell cell);
    bool c10320(int64_t id, int type, const Role::Collect* collect = nullptr);  // false: the end of the former use is not confirmed yet
    // The new callback replaces one still kept from an earlier call.
    void c10321(int64_t id, int type, std::function<void()> success);
    void c10326(int64_t id, int64_t itemId);
    void c10327(Cell cell, int moveMs);
    // Passes through SceneExit and then flights_ before anything is sent, so its return does not
    // mean that the request is on its way.
    void c10329(Cell cell, int mapBid, bool isFree = false);
    bool isFlying() const { return flights_.isWaiting(); }  // until the answer was seen, no other flight is paid
    void c10345(int64_t id);
    // One point of a jump path; c10351 sends them in the order of the vector.
    struct JumpPoint {
        int64_t id;
        Cell cell;
    };
    void c10351(const std::vector<JumpPoint>& path);
    void c10353(int64_t rid, const std::string& srvId);
    void c11105();  // at most once a second

    // Goes by sceneBid, so it must run after the new map id is set.
    void enterMapHangUp();
    bool isElemAndNpcRequest() const { return elemAndNpcDataBack_; }  // they have arrived
    int getSceneObjMapId(int objectType, int bid) const;  // 0: nowhere
    bool isOverPlayerLimit() const;
    bool isInNormalScene() const;
    bool isPkModeLock() const;
    // False means that the role has to stay and a message has already been shown, so the caller
    // need not add one.
    bool checkNextSceneIsDownloaded(int mapBid);

    bool canPK(SceneObject* target, bool showTips = false);
    bool isAlly(const Player& player) const;

private:
    void s10300(const msg::s10300& d);
    void s10301(const msg::s10301& d);
    void s10302(const msg::s10302& d);
    void s10303(const msg::s10303& d);
    void s10304(const msg::s10304& d);
    void s10306(const msg::s10306& d);
    void s10307(const msg::s10307& d);
    void s10308(const msg::s10308& d);
    void s10309(const msg::s10309& d);
    void s10310(const msg::s10310& d);
    void s10311(const msg::s10311& d);
    void s10312(const msg::s10312& d);
    void s10313(const msg::s10313& d);
    void s10315(const msg::s10315& d);
    void s10316(const msg::s10316& d);
    void s10318(const msg::s10318& d);
    void s10319(const msg::s10319& d);
    void s10320(const msg::s10320& d);
    void s10321(const msg::s10321& d);
    void s10324(const msg::s10324& d);
    void s10325(const msg::s10325& d);
    void s10326(const msg::s10326& d);
    void s10327(const msg::s10327& d);
    void s10328(const msg::s10328& d);
    void s10329(const msg::s10329& d);
    void s10330(const msg::s10330& d);
    void s10331(const msg::s10331& d);
    void s10336(const msg::s10336& d);
    void s10340(const msg::s10340& d);
    void s10341(const msg::s10341& d);
    void s10342(const msg::s10342& d);
    void s10343(const msg::s10343& d);
    void s10351(const msg::s10351& d);
    void s10352(const msg::s10352& d);
    void s10353(const msg::s10353& d);
    void s10354(const msg::s10354& d);
    void s10449(const msg::s10449& d);
    void s11105(const msg::s11105& d);

    // Does nothing unless both scene_ and waiting_ are set, which lets init and s10300 come in
    // either order.
    void loadScene();
    void resetData();
    bool refuse(bool showTips, int text);

    // Empty before init; getSceneObjMapId then falls back on sceneBid.
    Weak<MainScene> scene_;
    // Holds what the server sent, unchecked: cell and direction are brought into range in
    // loadScene, where the size of the map is known.
    struct Entry {
        int bid;
        Cell cell;
        int dir;
    };
    std::optional<Entry> waiting_;  // the newest scene, until it is loaded
    bool elemAndNpcDataBack_ = false;
    // Both matter only by whether they run: the first holds back c10320 for up to ten seconds, the
    // second c11105 for one.
    Timer waitingCollect_, searchPause_;
    const AskOnce flights_{*this};
    // Set by each c10320 that is not refused; with no collect given it holds little more than the
    // id.
    std::optional<Role::Collect> collectParam_;
    std::function<void()> collectSuccessCall_;
};
