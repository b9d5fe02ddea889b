// Turns ids of the game into the paths of their pictures: the folder layout of the resources is known only here.
// An id that has no row gives an empty path; callers then leave the picture as it was.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

class FrameAnimator;
class Image;
class Node;
class ParticleNode;

// Whose head to show, and where.
struct RoleHead {
    int career = 1;
    bool isGarden = false;  // the round head of the career
    int face_id = 0;  // 1: the player has uploaded a picture
    int64_t rid = 0;
    std::string srv_id = {}, msrv_id = {};  // msrv_id: the main server that has the picture; "": the chosen one
    Image* imageHead = nullptr;
    std::function<void(const std::string& path)> callback = {};  // told of each picture that the image gets
};

class ResPathManager {
public:
    // The head of the career, or the picture that the player has uploaded: that is fetched once a run, and the career's
    // head shows until it is there. Gives the path that is shown, or will be.
    static std::string getRoleHead(const RoleHead& head);

    // These fall back to a picture that is always there when their own is missing.
    static std::string getSkillIcon(int iconId, bool small = false);  // some skills have big icons; `small` never takes them
    static std::string getShopResIcon(int assetId);
    static std::string getRideHead(int mountId);
    static std::string getVipIcon(int vipLevel);
    static std::string getIdentityImage(int identityId);
    static std::string getTalismanHead(int talismanId);
    static std::string getFashionIcon(int resId);

    static std::string getItemImageByBid(int itemBid);
    static std::string getItemQualityImage(int quality);
    static std::string getEquipResByPos(int pos);
    static std::string getRuneIcon(int runeId);
    static std::string getRuneTypeIcon(int runeType);
    static std::string getRunePosIcon(int pos);

    static std::string getMonsterHeadByBid(int monsterBid);
    static std::string getMonIcon(int monsterBid);
    static std::string getMonBody(int monsterBid);
    static std::string getMonPicByBid(int monsterBid);  // a frame of the atlas "liveThing/elem/monsters_head.png"
    static std::string getNpcRes(int resId);
    static std::string getRoleNpcRes(int career, int resId);

    static std::string getCareerHead(std::string_view image);
    static std::string getCareerIcon(int career);
    static std::string getRoleBgByCareer(int career);
    static std::string getRealmIcon(int realm);
    static std::string getTouXianIcon(int touxian);
    static std::string getTitleImage(int resId);  // a title's picture, or its lettering
    static std::string getGuildPosName(int position);

    static std::string getChapterIcon(std::string_view name);
    static std::string getBuffIcon(int iconId);
    static std::string getAnswerImage(int id);
    static std::string getSpecialImage(int index);
    static std::string getBookHeadByFaceId(int faceId);
    static std::string getMainUiSysIcon(std::string_view file);

    // Particles over `obj`, larger than it by an offset: over and over, or once at a speed. Nothing without `obj`.
    static ParticleNode* playParticle(std::string_view resId, bool once, Node* obj, float offx = 0, float offy = 0, float speed = 1);
    // The glow that lies on the icons of a quality, already playing; nothing for those that have none.
    static std::unique_ptr<FrameAnimator> qualityEffect(int quality);
};
