/*
 * Shows the members of an alliance as a scrolling list, with the applicants on a second tab where
 * the list is managed. A Kind supplies what differs between the alliance, raid and arena settings:
 * look, request, row maker and ways out. load fetches the data, build sets up the parts and
 * openTab fills in the rows; a tap leads to showMenu, whose decisions run through ask and, on
 * success, back to load. m_list is the shared data and m_isApplicants says which half of it is on
 * view, so rows, count and menu must be made after both are set.
 */
#include "scenes/social/MemberListScene.h"

#include "data/arena/RumbleEvent.h"
#include "data/character/CharacterDataDetail.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/social/UserAllianceDataManager.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/social/AllianceTopScene.h"
#include "scenes/social/MemberRow.h"
#include "sound/SoundManager.h"
#include "text/alliance_list.h"
#include "text/paar_alliance_member.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/arena/SeasonLook.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/elements/Parts.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/alliance_list.h"
#include "ui/layout/alliance_top.h"
#include "ui/layout/attention_badge.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/social/EntryMenu.h"
#include "ui/social/PlayerPopups.h"
#include "ui/social/RowList.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::alliance_list;
using engine::Node;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// Reaches from x 3 to 313 and from y 58 to 386. The list and the count are both placed by it.
const engine::Rect kMemberArea{3, 58, 310, 328};
constexpr float kTabHeight = 48;

// Whom the menu is about.
Node* createMenuHead(const FriendData& player) {
    namespace look = rzlayout::alliance_list;
    // Places are relative to the head, whose x 0 ends up in the middle of the window. The title at
    // y 84 thus stands 84 above the head's own position, at 384 once the head is set to 300.
    constexpr engine::Point kMiddle{0.5f, 0.5f};
    constexpr engine::Point kLeft{0, 0.5f};
    Node* const head = Node::create();
    // isPlain is written over what the layout gave, so a line is not plain unless asked for. The
    // nickname alone asks for it.
    const auto add = [head](const std::string& words, const rzlayout::Layout& layout,
                            const engine::Point& place, const engine::Point& anchor,
                            bool isPlain = false) {
        auto lineLook = OneLineText::Look::of(layout);
        lineLook.isPlain = isPlain;
        RZSlideText* const line = RZSlideText::create(words, lineLook);
        line->startInnerScheduler();
        UtilityForKorvel::addChildAt(head, line, place, anchor);
    };
    add(player.title, look::MEMBER_MENU_DETAIL_TITLE, {0, 84}, kMiddle);
    add(player.nickname, look::MEMBER_MENU_DETAIL_NAME, {0, 68}, kMiddle, true);
    Node* const face = player.leader ? RZCharacterIconSprite::create(*player.leader)
                                     : UtilityForCharacter::createBlankNormalCharacterIconSprite();
    // The figures are centred on the icon, whatever its height. An icon 60 high gives a middle of
    // 30 and lines at 44, 30 and 16; without an icon they stand at 14, 0 and -14.
    const float middle = face ? face->getContentSize().height / 2 : 0;
    if (face) {
        UtilityForKorvel::addChildAt(head, face, {-80, middle});
    }
    // Name, separator and value have fixed left edges at -48, 10 and 20, so the columns line up
    // over the three lines however long the words are.
    const auto addFigure = [&](float y, const std::string& name, const rzlayout::Layout& nameLook,
                               const rzlayout::Layout& colonLook, const std::string& value,
                               const rzlayout::Layout& valueLook) {
        add(name, nameLook, {-48, middle + y}, kLeft);
        add(text::MEMBER_MENU_DETAIL_SEPARATOR, colonLook, {10, middle + y}, kLeft);
        add(value, valueLook, {20, middle + y}, kLeft);
    };
    addFigure(14, text::MEMBER_MENU_DETAIL_RANK_TITLE, look::MEMBER_MENU_DETAIL_RANK_TITLE,
              look::MEMBER_MENU_DETAIL_RANK_SEP, std::to_string(player.level),
              look::MEMBER_MENU_DETAIL_RANK);
    addFigure(0, text::MEMBER_MENU_DETAIL_LASTPLAY_TITLE, look::MEMBER_MENU_DETAIL_LASTPLAY_TITLE,
              look::MEMBER_MENU_DETAIL_LASTPLAY_SEP, player.getLastPlay(),
              look::MEMBER_MENU_DETAIL_LASTPLAY);
    addFigure(-14, text::MEMBER_MENU_DETAIL_BOUNTY_TITLE, look::MEMBER_MENU_DETAIL_BOUNTY_TITLE,
              look::MEMBER_MENU_DETAIL_BOUNTY_SEP, player.bounty, look::MEMBER_MENU_DETAIL_BOUNTY);
    head->setPosition({UtilityForKorvel::getGameWindowCenter().x, 300});
    return head;
}

}  // namespace

// What an officer does with a member or an applicant.
struct MemberListScene::Decision {
    // Put to the player in this order; excluding a member, for instance, has two.
    std::vector<std::string> questions;
    std::string button;
    // The words shown once the server has agreed.
    std::string done;
    // Must carry the member's id itself, because the decision is copied into a menu button and
    // runs long after showMenu has returned.
    std::function<void(RZHttpAgent& agent, AsyncCallback done)> request;
    // Called after the "yes", and goes on if the decision is still allowed.
    std::function<void(RZNormalScene& screen, std::function<void()> then)> check = {};
    // Whether a notice of its own follows the server's words about a failure.
    bool explainsFailure = true;
};

// Of the three kinds here this one alone sets isManaged, which opens the way to tabs and officers'
// decisions. The id and wayBack are copied into the callbacks, as the kind outlives the arguments.
// Going back builds a new top scene instead of popping to an old one.
MemberListScene::Kind MemberListScene::ofAlliance(const AllianceData& alliance,
                                                  const std::function<void()>& wayBack) {
    return {.title = text::ALLIANCE_MEMBER_LIST_SCENE_TITLE,
            .titleLook = UtilityForScene::title::SMALL_GREEN,
            .background = rzlayout::alliance_top::ISLAND_BG.getFilename(),
            .fetch =
                [id = alliance.id](RZHttpAgent& agent, AllianceRequests::MembersCallback done) {
                    AllianceRequests::fetchMembers(id, agent, std::move(done));
                },
            .createRow = MemberRow::createMember,
            .rowSize = MemberRow::MEMBER_SIZE,
            .isManaged = true,
            .back = [id = alliance.id, wayBack]() -> RZSceneBase* {
                return new AllianceTopScene(id, wayBack);
            },
            .header = HEADER_ALLIANCE,
            .alliance = alliance,
            .section = FOOTER_MENU_ADVENTURE};
}

// The caller supplies the scene to go back to. No failed is set, so a fetch that fails ends on the
// home screen.
MemberListScene::Kind MemberListScene::inRaid(std::function<RZSceneBase*()> back) {
    return {.title = text::VINCLA_ALLIANCE_MEMBER_LIST_SCENE_TITLE,
            .titleLook = UtilityForScene::title::SMALL_BLACK,
            .background = rzlayout::vinclabattle_areaselect::BG.getFilename(),
            .fetch = AllianceRequests::fetchMembersInRaid,
            .createRow = MemberRow::createInRaid,
            .rowSize = MemberRow::EVENT_SIZE,
            .back = std::move(back),
            .header = HEADER_VINCLA};
}

// The opposite arrangement to the raid: home is used when the fetch fails, and no back is set, so
// the back button pops to the scene below.
MemberListScene::Kind MemberListScene::inArenaEvent(std::function<RZSceneBase*()> home) {
    // There may be no event, and its picture may not be on the device. The file is therefore
    // checked, and the common background stands in for it.
    const auto event = RumbleEvent::getInstance().getEvent();
    const std::string stage = event ? event->topScreenBackgroundSsdFileName.value() : "";
    return {.title = rzresource::paar_alliance_member::SCENE_TITLE,
            .background = UtilityForFile::isExistFile(stage)
                              ? stage
                              : std::string(UtilityForScene::BACKGROUND),
            .fetch = AllianceRequests::fetchMembersInArenaEvent,
            .createRow = MemberRow::createInArenaEvent,
            .rowSize = MemberRow::EVENT_SIZE,
            .failed = std::move(home),
            .section = FOOTER_MENU_ARENA};
}

// Sets up the frame that does not depend on the server's answer, then asks for the list. The
// list's own parts wait for build.
void MemberListScene::initAppearance() {
    setBackground(m_kind.background);
    // The films are found by the background's name plus an ending. Where none exists for it,
    // createFilm gives null and the plain background stays.
    for (const char* const ending : {SeasonLook::FLAGS, SeasonLook::OVERLAY}) {
        if (RZSSPlayer* const film = SeasonLook::createFilm(m_kind.background, ending)) {
            getBaseLayer()->addChild(film);
        }
    }
    setSceneTitleWithBackButton(m_kind.title, false, m_kind.titleLook);
    // Has to come before the lines below, which reach the header and footer through the menu it
    // creates.
    setCommonMenu(m_kind.header);
    getCommonMenu()->getHeader().setAllianceData(m_kind.alliance);
    getCommonMenu()->getFooter().setSection(m_kind.section);
    getCommonMenu()->setDayChangeChecked(true);
    startFade();
    load();
}

// Runs when the scene starts and again after a successful decision, so roles and membership are
// taken from the server and not patched locally.
void MemberListScene::load() {
    askServer(this, m_kind.fetch, [this](ASYNC_RESULT result, AllianceRequests::Members members) {
        // Set for success and failure alike, before either path goes on.
        m_isBackKeyEnabled = true;
        // Rows and taps read m_list by index, so after a success build must follow at once to
        // replace rows made from the old data.
        m_list = std::move(members);
        result == ASYNC_RESULT_SUCCESS ? build() : giveUp();
    });
}

// Also reached from ask when a decision failed, so it must work with the list already built.
void MemberListScene::giveUp() {
    topScene(m_kind.failed ? m_kind.failed()
                           : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN));
}

// A kind with back gets a newly made scene in place of this one. Without it the scene is popped,
// which needs the earlier scene to be still below.
void MemberListScene::backButtonPressed() {
    SoundManager::playTapSE();
    if (m_kind.back) {
        replaceScene(m_kind.back());
    } else {
        popScene();
    }
}

// ---- the list -----------------------------------------------------------------------------------

void MemberListScene::build() {
    // On a reload the old layer goes with everything on it: tabs, rows and count.
    if (m_parts) {
        m_parts->removeFromParent();
    }
    m_parts = engine::make<engine::Layer>();
    getBaseLayer()->addChild(m_parts);
    // Both hung on the layer just removed. Left set, they would make openTab and addCount remove
    // parts that are gone.
    m_rows = nullptr;
    m_count = nullptr;
    // The requests are nobody else's concern.
    if (m_kind.isManaged && m_list.getOwnRole() != AllianceRole::None) {
        addTabs();
    }
    // A reload lands on the members' tab, even if the decision was made among the applicants.
    openTab(false);
}

// The one place that picks the list, so rows, count and taps agree. The reference points into
// m_list and must not be kept over a load.
const std::vector<AllianceMember>& MemberListScene::shown() const {
    return m_isApplicants ? m_list.applicants : m_list.members;
}

// The tabs sit on a bar of their own, and their places are counted from its lower left corner, not
// from the window's.
void MemberListScene::addTabs() {
    const engine::Point kPlace{UtilityForKorvel::getGameWindowCenter().x, 382};
    Sprite* bar = safeCreateForCCSprite("pirates_alliance_tab_bg.png");
    bar->setPosition(kPlace);
    m_parts->addChild(bar, 2);
    const engine::Size size = bar->getContentSize();
    constexpr float kBelow = 3;
    const auto add = [&](const std::string& name, float x, bool isApplicants) {
        const std::string file = "pirates_alliance_tab_btn_" + name;
        // The open tab is the disabled one, so the picture for the disabled state is the lit one
        // and the usual state takes the "_off" file. The pressed state gets no picture of its own.
        auto* tab = RZMenuItemSprite::create(safeCreateForCCSprite(file + "_off.png"), nullptr,
                                             safeCreateForCCSprite(file + ".png"));
        // The tabs stand 66 to either side of the bar's middle. On a bar 310 wide that is x 89 for
        // members and x 221 for applicants.
        tab->setPosition(
            {size.width / 2 + x, (size.height - tab->getContentSize().height) / 2 - kBelow});
        tab->enableTapAnimation();
        tab->setCallback([this, isApplicants] {
            SoundManager::playTapSE();
            openTab(isApplicants);
        });
        return tab;
    };
    constexpr float kAside = 66;
    m_membersTab = add("member", -kAside, false);
    m_applicantsTab = add("applicants", kAside, true);
    RZMenu* menu = RZMenu::create({m_membersTab, m_applicantsTab});
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST - 1);
    bar->addChild(menu);
    // Gets no place yet; openTab moves it to the open tab, and build calls that right after the
    // tabs are made.
    m_anchor = safeCreateForCCSprite("pirates_alliance_tab_btn_anchor.png");
    bar->addChild(m_anchor, 1);
    // A time of 0 stands for no request, and then the applicants' tab bears no mark.
    if (UserAllianceDataManager::getInstance().getLatestRequestAppliedAt() != 0) {
        Sprite* mark =
            safeCreateForCCSprite(rzlayout::attention_badge::COMMON_ATTENTION_CIRCLE.getFilename());
        const engine::Size tab = m_applicantsTab->getContentSize();
        // Near the upper right corner, 6 in from the edge: for a tab 120 by 40 the mark is moved
        // by 54 and 20 from the tab's position.
        mark->setPosition(m_applicantsTab->getPosition() +
                          engine::Point{tab.width / 2 - 6, tab.height / 2});
        bar->addChild(mark, 2);
    }
}

// Used for the first display as well as for a change of tab. The rows are made anew each time,
// since the two tabs may differ in row size, row maker and height.
void MemberListScene::openTab(bool isApplicants) {
    // Comes first, because shown() and the row maker below depend on it.
    m_isApplicants = isApplicants;
    engine::Rect area = kMemberArea;
    // The role is tested along with the pointer, because build does not clear the tab pointers and
    // they may stem from a list in which the player still had a role.
    if (m_membersTab && m_list.getOwnRole() != AllianceRole::None) {
        // Makes room for the tabs at the top: the height falls from 328 to 280 while the lower
        // edge stays at 58.
        area.height -= kTabHeight;
        // Disabling the open tab both lights it and keeps a second tap from rebuilding the same
        // rows.
        m_membersTab->setEnabled(isApplicants);
        m_applicantsTab->setEnabled(!isApplicants);
        m_anchor->setPosition((isApplicants ? m_applicantsTab : m_membersTab)->getPosition() -
                              engine::Point{0, 2});
    }
    if (m_rows) {
        m_rows->removeFromParent();
    }
    // Gets the index of the row and the place of the tap, and looks the member up at that moment.
    const auto tapped = [this](size_t i, Node& row, const engine::Point& place) {
        // Taps are dropped while the scene is busy.
        if (isBusy()) {
            return;
        }
        // A copy, not a reference: the menu and its decisions keep the member, while a later load
        // replaces the list.
        const AllianceMember member = shown()[i];
        // The cast holds as long as the row maker of every kind returns a MemberRow.
        if (static_cast<MemberRow&>(row).isOnProfile(place)) {
            PlayerPopups::showProfile(*this, member.player.userCode);
        } else {
            SoundManager::playTapSE();
            showMenu(member);
        }
    };
    const engine::Size size = isApplicants ? MemberRow::APPLICANT_SIZE : m_kind.rowSize;
    // Centres the narrower rows in the area. Rows 300 wide start at 3 + (310 - 300) / 2 = 8.
    area.x += (area.width - size.width) / 2;
    area.width = size.width;
    m_rows = RowList::create(
        {.area = area,
         .rowSize = size,
         .gap = 6,
         .topMargin = 8,
         .bottomMargin = 22,  // the count lies over the end
         .createRow =
             [this](size_t i) {
                 // Applicants look the same in every kind, so the kind's own row maker serves the
                 // members alone.
                 return m_isApplicants ? MemberRow::createApplicant(shown()[i])
                                       : m_kind.createRow(shown()[i]);
             },
         .tapped = tapped,
         .whenEmpty = isApplicants ? text::MESSAGE_EMPTY_REQUESTS : text::MESSAGE_EMPTY_MEMBERS});
    m_parts->addChild(m_rows, 1);
    // Passes just the number of rows; their content comes from createRow by index, which is why
    // shown() must not change in between.
    m_rows->show(shown().size());
    addCount();
}

void MemberListScene::addCount() {
    using namespace rzlayout::alliance_list;
    // The count hangs on m_parts and not on the rows, so a change of tab does not take it away by
    // itself.
    removePart(m_count);
    // An empty list shows its message instead, without a count.
    if (shown().empty()) {
        return;
    }
    const engine::Size size = MEMBER_COUNT_INFO_WINDOW.getRect().size();
    m_count = engine::NineSlice::create(MEMBER_COUNT_INFO_WINDOW.getFilename(), {}, {4, 4, 4, 4});
    m_count->setContentSize(size);
    // Anchored at its lower right corner, which lands at 313, 63. That is taken from the whole
    // area and not the narrowed one, so the count stays put whatever the row width.
    m_count->setAnchorPoint({1, 0});
    m_count->setPosition({kMemberArea.x + kMemberArea.width, kMemberArea.y + 5});
    // An anchor of 0 lets the words grow to the right from x, an anchor of 1 to the left, so title
    // and figure keep to their own edges.
    const auto add = [&](const std::string& words, float x, float anchor) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_12);
        label->setAnchorPoint({anchor, 0.5f});
        label->setPosition({x, size.height / 2});
        m_count->addChild(label, 1);
    };
    add(text::ALLIANCE_MEMBER_MEMBER_COUNT_TITLE, 4, 0);
    // With 12 rows and a limit of 30 this would read "12/30".
    add(formatText("%d/%d", static_cast<int>(shown().size()), AllianceLine::MOST_MEMBERS),
        size.width - 4, 1);
    m_parts->addChild(m_count, 3);
}

// ---- a member -----------------------------------------------------------------------------------

Node* MemberListScene::createDetails(const AllianceMember& member) const {
    // The dialogue shows the same kind of row as the list, chosen by the open tab. Members get the
    // alliance row here even if the kind lists them with another one.
    MemberRow* row =
        m_isApplicants ? MemberRow::createApplicant(member) : MemberRow::createMember(member);
    // Not every row need have a profile sign, hence the test.
    if (Node* const sign = row->getProfile()) {
        sign->setVisible(false);  // nothing opens here
    }
    row->setAnchorPoint({0.5f, 0.5f});
    row->setPosition({UtilityForKorvel::getGameWindowCenter().x, 335});
    return row;
}

// Collects the buttons that the open tab, the player's own role and the member's role allow, then
// opens the menu. It is also the place to return to when a decision is refused or finds no room.
void MemberListScene::showMenu(const AllianceMember& member) {
    // Wraps a step so that the menu closes first and the step follows from the closing. Decisions
    // need this, as they open a dialogue of their own; the profile and friendship buttons are
    // added without it.
    const auto closing = [this](std::function<void()> then) {
        return [this, then = std::move(then)] { popups().close(then); };
    };
    std::vector<EntryMenu::Button> buttons;
    const auto addDecision = [&](const std::string& label, const Decision& decision,
                                 bool isEnabled = true) {
        // Member and decision are copied into the button, since both are gone from the stack by
        // the time it is tapped.
        buttons.push_back(
            {label, closing([this, member, decision] { ask(member, decision); }), isEnabled});
    };
    const int64_t id = member.id;
    // Outside a managed list the role counts as None, whatever the server sent, so a captain gets
    // no captain's decisions in the raid or arena lists.
    const AllianceRole own = m_kind.isManaged ? m_list.getOwnRole() : AllianceRole::None;
    if (m_isApplicants && isOfficer(own)) {
        // Counts the members, not the applicants on view, and does so when the player has said
        // yes. With a limit of 30, the 29 members of a moment ago still let one in; at 30 the
        // request is not sent, and the menu returns after the notice.
        const auto whenRoom = [this, member](RZNormalScene&, const std::function<void()>& then) {
            if (m_list.members.size() < static_cast<size_t>(AllianceLine::MOST_MEMBERS)) {
                then();
            } else {
                popups().showNotice(text::ACCEPT_JOIN_REQUEST_MAX_MEMBERS,
                                    [this, member] { showMenu(member); });
            }
        };
        addDecision(
            text::MEMBER_MENU_ACCEPT_JOIN_BUTTON,
            {.questions = {text::ACCEPT_JOIN_REQUEST_CONFIRM_MESSAGE},
             .button = text::ACCEPT_JOIN_REQUEST_CONFIRM_APPLY,
             .done = text::ACCEPT_JOIN_REQUEST_SUCCEEDED,
             .request = [id](RZHttpAgent& agent,
                             AsyncCallback done) { AllianceRequests::accept(id, agent, done); },
             .check = whenRoom});
        // Turning somebody down needs no room, so there is no check.
        addDecision(text::MEMBER_MENU_REFUSE_JOIN_BUTTON,
                    {.questions = {text::REFUSE_JOIN_REQUEST_CONFIRM_MESSAGE},
                     .button = text::REFUSE_JOIN_REQUEST_CONFIRM_APPLY,
                     .done = text::REFUSE_JOIN_REQUEST_SUCCEEDED,
                     .request = [id](RZHttpAgent& agent, AsyncCallback done) {
                         AllianceRequests::refuse(id, agent, done);
                     }});
    }
    // A captain can change others but not himself, so his own row offers none of these.
    if (!m_isApplicants && own == AllianceRole::Captain && !member.isSelf()) {
        // Makes the request for a given role, so promotion and demotion differ just in the role
        // and the words.
        const auto setRole = [id](AllianceRole role) {
            return [id, role](RZHttpAgent& agent, AsyncCallback done) {
                AllianceRequests::setRole(id, role, agent, done);
            };
        };
        // A member can be raised and a sub-captain lowered. Any other role gets neither button,
        // but the one for exclusion below still follows.
        if (member.role == AllianceRole::Member) {
            addDecision(text::MEMBER_MENU_PROMOTE_TO_LEADER_BUTTON,
                        {.questions = {text::PROMOTE_TO_SUBLEADER_CONFIRM_MESSAGE_1,
                                       text::PROMOTE_TO_SUBLEADER_CONFIRM_MESSAGE_2},
                         .button = text::PROMOTE_TO_SUBLEADER_CONFIRM_APPLY,
                         .done = text::PROMOTE_TO_SUBLEADER_REQUEST_SUCCEEDED,
                         .request = setRole(AllianceRole::SubCaptain)});
        } else if (member.role == AllianceRole::SubCaptain) {
            addDecision(text::MEMBER_MENU_DEMOTE_TO_MEMBER_BUTTON,
                        {.questions = {text::DEMOTE_TO_MEMBER_CONFIRM_MESSAGE_1,
                                       text::DEMOTE_TO_MEMBER_CONFIRM_MESSAGE_2},
                         .button = text::DEMOTE_TO_MEMBER_CONFIRM_APPLY,
                         .done = text::DEMOTE_TO_MEMBER_REQUEST_SUCCEEDED,
                         .request = setRole(AllianceRole::Member)});
        }
        // During an alliance event the button stays visible but disabled. explainsFailure is
        // false, so after a failure the scene is left without the notice about join requests.
        addDecision(
            text::MEMBER_MENU_EXCLUDE_MEMBER_BUTTON,
            {.questions = {text::EXCLUDE_MEMBER_CONFIRM_MESSAGE,
                           text::EXCLUDE_MEMBER_FINAL_CONFIRM_MESSAGE},
             .button = text::EXCLUDE_MEMBER_YES_BUTTON,
             .done = text::EXCLUDE_MEMBER_DONE_MESSAGE,
             .request = [id](RZHttpAgent& agent,
                             AsyncCallback done) { AllianceRequests::remove(id, agent, done); },
             .explainsFailure = false},
            !isAllianceEventRunning());
    }
    // Added without conditions, so the menu has at least this button.
    buttons.push_back({text::MEMBER_MENU_PROFILE_BUTTON, [this, member] {
                           PlayerPopups::showProfile(*this, member.player.userCode);
                       }});
    // Left out for applicants, for friends and for the player himself.
    if (!m_isApplicants && !member.player.isFriend() && !member.isSelf()) {
        buttons.push_back({text::MEMBER_MENU_REQUEST_FRIEND_BUTTON, [this, member] {
                               PlayerPopups::searchAndAskForFriendship(*this,
                                                                       member.player.userCode);
                           }});
    }
    constexpr float kTop = 265;
    EntryMenu{.head = createMenuHead(member.player), .buttons = std::move(buttons), .top = kTop}
        .open(*this, text::BACK_BUTTON);
}

// Turns a decision into a dialogue: questions, check, request, result. Declining brings the menu
// back for the same member, so the player can pick something else.
void MemberListScene::ask(const AllianceMember& member, const Decision& decision) {
    // Builds a new row on each call, since the details are wanted again in the window that reports
    // success.
    const auto addDetails = [this, member](RZPopupWindow& popup) {
        popup.addItem(createDetails(member));
    };
    AskDialogue dialogue{.addDetails = addDetails,
                         .check = decision.check,
                         .request = decision.request,
                         .done = decision.done,
                         .hasDetailsWhenDone = true,
                         .then =
                             [this, explains = decision.explainsFailure](ASYNC_RESULT result) {
                                 // Success fetches the list again, because roles, applicants and
                                 // count may have changed. After a failure the list on view can't
                                 // be relied on, so the scene is left, with or without a notice
                                 // first.
                                 if (result == ASYNC_RESULT_SUCCESS) {
                                     load();
                                 } else if (explains) {
                                     popups().showNotice(text::JOIN_REQUEST_ERROR_MESSAGE,
                                                         [this] { giveUp(); });
                                 } else {
                                     giveUp();
                                 }
                             },
                         .refused = [this, member] { showMenu(member); },
                         .width = PlayerPopups::WIDTH,
                         .yes = decision.button,
                         .no = text::EXCLUDE_MEMBER_NO_BUTTON};
    // Each question becomes an entry of its own, without a title and in the order given. They must
    // be in place before the dialogue opens.
    for (const std::string& question : decision.questions) {
        dialogue.questions.push_back({"", {question}});
    }
    dialogue.open(*this);
}
