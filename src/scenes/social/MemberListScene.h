#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/social/AllianceRequests.h"
#include "ui/frame/FooterMarks.h"
#include "ui/scene/RZNormalScene.h"

class MemberRow;
class RZMenuItemSprite;
class RowList;

// The members of an alliance: of any that the player looks at, or of his own as they stand in an
// event.
class MemberListScene : public RZNormalScene {
public:
    struct Kind {
        std::string title;
        UtilityForScene::TitleLook titleLook = {};
        std::string background;
        std::function<void(RZHttpAgent& agent, AllianceRequests::MembersCallback done)> fetch;
        MemberRow* (*createRow)(const AllianceMember& member);
        engine::Size rowSize;
        // Officers decide about members and applicants.
        bool isManaged = false;
        // What makes the next screen; without it the one below comes back.
        std::function<RZSceneBase*()> back = {};
        std::function<RZSceneBase*()> failed = {};  // home without it
        HEADER_TYPE header = HEADER_NORMAL;
        AllianceData alliance = {};  // for its own header
        FOOTER_MENU_KEY section = FOOTER_MENU_NONE;
    };

    // "wayBack" is that of the alliance's screen, to which the list goes back.
    static Kind ofAlliance(const AllianceData& alliance, const std::function<void()>& wayBack);
    static Kind inRaid(std::function<RZSceneBase*()> back);
    static Kind inArenaEvent(std::function<RZSceneBase*()> home);

    explicit MemberListScene(Kind kind) : m_kind(std::move(kind)) {}

    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void load();
    void build();
    void addTabs();
    void openTab(bool isApplicants);
    void addCount();
    const std::vector<AllianceMember>& shown() const;

    void showMenu(const AllianceMember& member);
    engine::Node* createDetails(const AllianceMember& member) const;
    struct Decision;
    void ask(const AllianceMember& member, const Decision& decision);
    void giveUp();

    Kind m_kind;
    AllianceRequests::Members m_list;
    bool m_isApplicants = false;
    // Children.
    engine::Node* m_parts = nullptr;  // all that a reload makes anew
    RowList* m_rows = nullptr;
    engine::Node* m_count = nullptr;
    RZMenuItemSprite* m_membersTab = nullptr;
    RZMenuItemSprite* m_applicantsTab = nullptr;
    engine::Node* m_anchor = nullptr;
};
