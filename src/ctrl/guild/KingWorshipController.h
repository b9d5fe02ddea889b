// The worship of the leaders whose guilds have won: who visits them brings flowers or eggs to their statues, writes comments, and gains
// experience. The leaders themselves write a manifesto.
#pragma once

#include <optional>
#include <string>

#include "core/scene/SceneVo.h"
#include "core/system/OwnEvent.h"
#include "core/system/Session.h"
#include "engine/base/Value.h"
#include "kingworship.pb.h"

inline const Event<void> WORSHIP_HAVE_SELECTED = ownEvent("WORSHIP_HAVE_SELECTED");
inline const Event<void> WORSHIP_TIMES_UPDATE = ownEvent("WORSHIP_TIMES_UPDATE");  // an int: of which Gift
inline const Event<void> WORSHIP_COMMENT_SUCCESS = ownEvent("WORSHIP_COMMENT_SUCCESS");  // the own msg::WorshipComment
inline const Event<void> WORSHIP_MANIFESTO_UPDATE = ownEvent("WORSHIP_MANIFESTO_UPDATE");  // a msg::s14005
inline const Event<void> WORSHIP_COMMENTS_UPDATE = ownEvent("WORSHIP_COMMENTS_UPDATE");  // a msg::s14006
inline const Event<void> WORSHIP_EXP_UPDATE = ownEvent("WORSHIP_EXP_UPDATE");  // a msg::s14008
inline const Event<void> WORSHIP_ACT_ENDED = ownEvent("WORSHIP_ACT_ENDED");  // the visit

class KingWorshipController final : public Ctrl<KingWorshipController> {
public:
    KingWorshipController();

    msg::s14001 _worshipInfo;  // of this visit, kept up to date, or of the last one
    std::optional<msg::WorshipRole> _currSelect;  // the leader whose statue was touched last

    enum Gift { Flower = 1, Egg };
    static int most(Gift gift);
    static const Value& conf(std::string_view key);
    int left(Gift gift) const;  // of those that a visitor may bring
    double cd(Gift gift) const { return gift == Flower ? _worshipInfo.flower_cd() : _worshipInfo.egg_cd(); }
    bool isMe() const;  // the selected statue is the role's own
    bool isLocal() const { return _worshipInfo.is_local() == 1; }
    bool isSelected(int64_t rid, const std::string& srvId) const;
    void setSelectedData(const msg::WorshipRole& leader);
    static Appearances looksOf(const msg::WorshipRole& leader);
    static std::string serverName(const std::string& srvId);
    static void setBarrageState(bool isShown);

    void c14001();  // goes there
    void c14002(Gift gift, int64_t rid, const std::string& srvId);
    void c14003(int64_t rid, const std::string& srvId, const std::string& text);  // a comment; on the own statue a manifesto
    void c14004();  // leaves
    void c14006(int64_t rid, const std::string& srvId, int index, int num);  // a page of the comments, from 1

private:
    void s14001(const msg::s14001& d);
    void s14002(const msg::s14002& d);
    void s14003(const msg::s14003& d);
    void s14005(const msg::s14005& d);
    static void s14007(const msg::s14007& d);
    void setStatues();
    void cool();
    void end();
    Timer _cdTimer;
};
