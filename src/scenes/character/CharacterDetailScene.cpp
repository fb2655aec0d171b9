/*
 * Shows one character in full and turns between the pages that the visit allows. The way in is a
 * chain in which each step starts the next: copy the record, bring it and the arena up to date
 * where needed, load pictures, show an arrival if there is one, then begin(). After that m_page,
 * m_form and m_fightingForm say what is shown, and buildPage() makes the board, strip and turn
 * button anew from them. The story lies over the normal page until closeStory(). The way out is
 * leave(), which may have to save a crew first.
 */
#include "scenes/character/CharacterDetailScene.h"

#include <utility>

#include "data/arena/ArenaSeason.h"
#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/character/HighestForm.h"
#include "data/character/LevelLimitBreak.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/user/ShownFlags.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Log.h"
#include "scenes/character/CharacterFigure.h"
#include "scenes/character/CoopGrowth.h"
#include "scenes/character/DetailStrip.h"
#include "scenes/character/ImmersiveViewScene.h"
#include "scenes/character/SkillViewScene.h"
#include "scenes/character/StatusPage.h"
#include "scenes/character/StoryPage.h"
#include "scenes/deck/CombinationScene.h"
#include "scenes/deck/CombinationStoryScene.h"
#include "sound/SoundManager.h"
#include "text/character_detail.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/NewCharacterLayer.h"
#include "ui/character/OwnedItemsPopup.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/growth/GrowthMenu.h"
#include "ui/layout/characterdetail.h"
#include "ui/layout/common.h"
#include "ui/popup/ChildCharacterSelectPopup.h"
#include "ui/popup/HelpPopups.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyNotAvailableToastDisplay.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/Shield.h"
#include "ui/util/NodeTree.h"
#include "ui/util/SceneTitle.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZTouchStopLayer.h"

using namespace rzlayout::characterdetail;

namespace {

// Later entries lie above earlier ones: the mask of a form change covers page and buttons, and the
// story covers the mask.
enum Depth { DEPTH_FIGURE, DEPTH_STRIP, DEPTH_PAGE, DEPTH_TURN, DEPTH_MASK, DEPTH_STORY };

// Characters whose arrival is shown at length, so that the screen waits longer.
bool isGrand(const CharacterDataLite& character) {
    return character.isRarityPlus && !character.isSkillBook();
}

const rzlayout::Layout& backgroundOf(const CharacterDataLite& character) {
    constexpr int kRare = 5;
    // The skill book is asked about first. A normal character of rarity 5 or more gets the rare
    // background, one of rarity 4 the normal one, and so does a character of another kind whatever
    // its rarity.
    return character.isNormalSkillBook()                                ? SKILL_BOOOK_BACKGROUND
           : character.isNormalCharacter() && character.rarity >= kRare ? BACKGROUND_RARE
                                                                        : BACKGROUND_NORMAL;
}

// The title of this screen stands at the very top.
constexpr engine::Point kTitleRaised{0, 40};

UtilityForScene::TitleLook titleLookOf(const CharacterVisit& visit) {
    return visit.header == HEADER_MAP_GAME ? UtilityForScene::title::BLUE
                                           : UtilityForScene::TitleLook();
}

}  // namespace

// ---- the way in ---------------------------------------------------------------------------------

void CharacterDetailScene::initAppearance() {
    // Must come first, as the background and the steps after it read m_character.
    take(m_visit.character);
    getBaseLayer()->addChild(
        UtilityForLayout::createSpriteFromRZLayout(backgroundOf(*m_character)));
    bringUpToDate();
}

void CharacterDetailScene::take(std::shared_ptr<const CharacterDataDetail> character) {
    // A copy, because the conversion below changes the record and the visit's own must stay as it
    // was given.
    auto shown = std::make_shared<CharacterDataDetail>(*character);
    const bool isOwned = shown->userCharacterId != 0 && shown->isHoldCharacter;
    // Made once and then reused by later calls. takeAsHeld() clears it first, so that it is made
    // again for the fresh record.
    if (isOwned && !m_finalForm) {
        m_finalForm = createCharacterFinalReinforce(shown->characterId);
    }
    if (isOwned && m_finalForm) {
        convertCharacter1120(*shown, *m_finalForm);
    }
    m_character = std::move(shown);
    m_pages = m_visit.getPages();
}

void CharacterDetailScene::bringUpToDate() {
    const uint64_t id = m_character->userCharacterId;
    const bool isHeld =
        id != 0 && m_character->isHoldCharacter && m_visit.owner == CharacterVisit::Owner::Mine;
    // The server is asked only about a character the player holds, if the visit wants it, the box
    // has not synced it yet and no tutorial runs. Otherwise the chain goes straight on to the
    // arena.
    if (!isHeld || !m_visit.asksServer || CharacterBox::isSync(id) ||
        TutorialProgress::isInTutorial()) {
        bringArenaUpToDate();
        return;
    }
    askServer(
        this,
        [id](RZHttpAgent& agent, AsyncCallback done) {
            CharacterDataManager::syncUserCharacterDataOne(id, agent, std::move(done));
        },
        [this, id](ASYNC_RESULT result) {
            // A failed sync does not stop the way in: the record from the visit stays in use.
            // m_wasFetched then stays unset, and leave() goes without saving the crew.
            if (result == ASYNC_RESULT_SUCCESS) {
                m_wasFetched = true;
                takeAsHeld();
            }
            bringArenaUpToDate();
        });
}

void CharacterDetailScene::takeAsHeld() {
    // Without a new record everything stays as it is. With one, the childIndex is carried over,
    // since begin() works out the form to show from it, and the visit's record is replaced along
    // with the scene's.
    if (std::shared_ptr<CharacterDataDetail> fresh =
            CharacterDataFactory::createHoldCharacter(m_character->userCharacterId)) {
        fresh->childIndex = m_character->childIndex;
        m_visit.character = fresh;
        m_finalForm = nullptr;
        take(fresh);
    }
}

void CharacterDetailScene::bringArenaUpToDate() {
    // Only the arena's page needs the season, so without that page the request is saved.
    if (std::ranges::count(m_pages, Page::Arena) == 0) {
        loadPictures();
        return;
    }
    askServer(
        this,
        [](RZHttpAgent& agent, AsyncCallback done) {
            ArenaSeason::getInstance().bringUpToDate(agent, std::move(done));
        },
        [this](ASYNC_RESULT) { loadPictures(); });
}

// Gathers the ids of all pictures before a single load. The order counts: for a versus form its
// own id goes in front, so that ids.back() is still the picture's id when the motion illustration
// is added. With own id 12 and picture id 34 the list is 12, 34 and the motion is loaded for 34.
// The forms may be appended only after that.
void CharacterDetailScene::loadPictures() {
    const CharacterDataDetail& character = *m_character;
    std::vector<int64_t> ids = {CharacterFigure::getPictureId(character)};
    if (character.isVersusForm()) {
        ids.insert(ids.begin(), character.characterId);
    }
    if (character.hasMotionIllust) {
        m_pictures.addMotionIllust(ids.back());
    }
    for (const CharacterDataDetail& form : character.childCharacters) {
        ids.push_back(form.characterId);
    }
    for (const int64_t illust : character.immersiveIllustCharacterIds) {
        m_pictures.addImmersiveIllust(illust);
    }
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, ids,
                  {this, &CharacterDetailScene::picturesLoaded});
}

void CharacterDetailScene::picturesLoaded() {
    // begin() runs either when the arrival ends or at once, if there is none or its layer could
    // not be made. Without that second way the scene would never get its first page.
    if (m_visit.arrives) {
        m_arrival = NewCharacterLayer::create({*m_character}, [this] {
            std::exchange(m_arrival, nullptr)->removeFromParent();
            begin();
        });
        if (m_arrival) {
            addLayerAboveAllFront(m_arrival);
            return;
        }
    }
    begin();
}

void CharacterDetailScene::begin() {
    SoundManager::stopAllVoice();
    if (m_character->hasMotionIllust) {
        engine::Sprite* dark = UtilityForLayout::safeCreateForCCSprite("common_grd_bottom.png");
        dark->setAnchorPoint({0, 0});
        dark->setScale(2);
        getBaseLayer()->addChild(dark);
    }
    m_figure = CharacterFigure::create(*m_character);
    getBaseLayer()->addChild(m_figure, DEPTH_FIGURE);
    // Form 0 stands for both forms in one, 1 and 2 for the single ones. A childIndex of -1 thus
    // gives 0 and a childIndex of 0 gives 1. If the co-op page comes first, a 0 is raised to 1 for
    // the fight.
    m_form = m_character->hasVersusChildCharacters ? m_character->childIndex + 1 : 0;
    // Two players fight with one form or the other, never with both in one.
    m_fightingForm = m_character->hasVersusChildCharacters && m_pages.front() == Page::Coop
                         ? std::max(m_form, 1)
                         : m_form;
    addTitle();
    // The movie waits while another page than the first one is shown.
    m_figure->playMotion();
    buildPage();
    slideTurnButtonIn();
    startFade(DEPTH_STORY);
    // A preview leaves the mark for new characters alone and speaks no voice line. Otherwise the
    // voice waits 1.5 or 0.5 seconds, just short of the 1.6 or 0.6 after which touches are let in,
    // and it stays out while the figure's movie plays.
    if (!m_visit.isPreview) {
        UserCharacterNewModel::deleteIfExist(m_character->userCharacterId);
        if (!m_figure->isPlaying()) {
            scheduleOnce(&CharacterDetailScene::speak, isGrand(*m_character) ? 1.5f : 0.5f);
        }
    }
    m_isBackKeyEnabled = true;
    // A tap leaves, so those left over from the screen before don't count yet.
    m_opening = RZTouchStopLayer::createTouchStopLayer(TouchPriority::ABOVE_ALL);
    addLayerAboveAllFront(m_opening);
    scheduleOnce(&CharacterDetailScene::firstPageShown, isGrand(*m_character) ? 1.6f : 0.6f);
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
}

void CharacterDetailScene::firstPageShown(float) {
    std::exchange(m_opening, nullptr)->removeFromParent();
    // At most one thing opens by itself. Growth comes first, then a first help, and the support
    // skill only if showFirstHelp() had nothing to show. The order of the conditions matters, as
    // that call opens a popup and stores its flag.
    if (m_visit.growth) {
        grow();
    } else if (m_pages.front() == Page::Normal && !showFirstHelp() && m_visit.opensSupport) {
        explain({Explained::SupportSkill});
    }
}

void CharacterDetailScene::speak(float) {
    m_figure->playVoice();
}

void CharacterDetailScene::addTitle() {
    using namespace rzlayout::common;
    // The highest form gets a fixed label with no back button and at its usual height, which
    // askForForm() has to take into account.
    if (m_visit.isHighest) {
        const bool isBlue = m_visit.header == HEADER_MAP_GAME;
        setSceneTitle(UtilityForLayout::createSpriteFromRZLayout(
                          isBlue ? TITLE_LABEL_BLUE_MAXPARAMETER : TITLE_LABEL_MAXPARAMETER),
                      true);
        return;
    }
    const std::string text = rzresource::character_detail::SCENE_TITLE;
    const UtilityForScene::TitleLook look = titleLookOf(m_visit);
    engine::Node* title = nullptr;
    if (m_visit.canGoBack) {
        title = UtilityForScene::createTitleAndBackButtonMenu(
            text, {this, &CharacterDetailScene::backButtonCallback}, look);
    } else {
        title = UtilityForScene::createTitleSprite(text, false, look);
    }
    title->setPosition(title->getPosition() + kTitleRaised);
    setSceneTitle(title, true);
}

bool CharacterDetailScene::showFirstHelp() {
    const CharacterDataDetail& character = *m_character;
    // The rows stand in order of precedence, and one visit shows one help at most. A pair that
    // also has an exceed type skill, with neither help seen, gets the one for pairs now and the
    // other at a later visit.
    const struct {
        bool isOfKind;
        const StoredValue<bool>& wasShown;
        const StoredUpdate<bool>& setShown;
        Explained what;
    } rows[] = {
        {character.hasChildCharacters, ShownFlags::isShowedMultipleCharacterHelp,
         ShownFlags::updateShowedMultipleCharacterHelpFlag, Explained::Pair},
        {character.exceedTrademarkSkill.has_value(), ShownFlags::isShowedExceedAttributeHelp,
         ShownFlags::updateShowedExceedAttributeHelpFlag, Explained::ExceedAttribute},
        {character.hasVersusChildCharacters, ShownFlags::isShowedVersusSkillHelp,
         ShownFlags::updateShowedVersusSkillHelpFlag, Explained::TwoForms},
        {character.exceedCharacterTypeSkill.has_value(), ShownFlags::isShowedExceedTypeHelp,
         ShownFlags::updateShowedExceedTypeHelpFlag, Explained::ExceedType},
        {character.extraExceedSkill.has_value(), ShownFlags::isShowedExceedMultipleHelp,
         ShownFlags::updateShowedExceedMultipleHelpFlag, Explained::ExceedMultiple},
    };
    for (const auto& row : rows) {
        // The help is asked for last, so that it opens only for a fitting row not seen before. The
        // flag is stored only once the help has really opened; otherwise the row gets another
        // chance.
        if (row.isOfKind && !row.wasShown() && showHelp(*this, getShown(), row.what)) {
            row.setShown(true);
            return true;
        }
    }
    return false;
}

// ---- pages --------------------------------------------------------------------------------------

ShownCharacter CharacterDetailScene::getShown() const {
    // The normal page may show both forms in one, while the arena and co-op pages use the form
    // chosen for fighting. Popups and skill views opened from a page get the same choice through
    // here.
    return {m_character, m_pages[m_page] == Page::Normal ? m_form : m_fightingForm, m_finalForm};
}

// Makes everything around the figure anew for the current page and forms; the figure itself is
// kept and only told whether it is seen. Each pointer is cleared before its node goes, so that
// none is left to a removed node. Afterwards m_strip is null on pages other than the normal one,
// and m_turnButton is null if there is a single page.
void CharacterDetailScene::buildPage() {
    for (engine::Node** old : {&m_board, &m_strip, &m_turnButton}) {
        if (engine::Node* node = std::exchange(*old, nullptr)) {
            node->removeFromParent();
        }
    }
    const bool isNormal = m_pages[m_page] == Page::Normal;
    m_figure->setSeen(isNormal);
    m_board = isNormal                         ? createStatusPage()
              : m_pages[m_page] == Page::Arena ? createArenaPage()
                                               : createCoopPage();
    getBaseLayer()->addChild(m_board, DEPTH_PAGE);
    if (isNormal) {
        // While the highest limit break is being previewed, the strip also gets the maximum level
        // from before it; otherwise that value is empty.
        m_strip = DetailStrip::create(
            {m_character, m_form}, m_visit,
            m_beforeSwitch ? std::optional(m_beforeSwitch->maxLevel) : std::nullopt,
            {.showStory =
                 [this] {
                     if (m_character->hasImmersiveIllust) {
                         m_figure->playImmersive();
                     } else {
                         m_figure->playMotion();
                     }
                     openStory();
                 },
             .grow = [this] { grow(); },
             .switchLimitBreak = [this] { switchLimitBreak(); }});
        getBaseLayer()->addChild(m_strip, DEPTH_STRIP);
    }
    if (m_pages.size() > 1) {
        addTurnButton();
    }
}

engine::Node* CharacterDetailScene::createStatusPage() {
    // The inner lambda copies the id and the header, so it can make the scene later without
    // reaching back to this one.
    const auto showCombinations = [this] {
        pushScene(
            CombinationStoryScene::before([id = m_character->characterId, header = m_visit.header] {
                return new CombinationScene(id, header);
            }));
    };
    // m_wasSeen is set in the same step as it is read, so the page counts as opening once at most
    // and not again when it is rebuilt.
    return StatusPage::create(
        getShown(), m_visit,
        {.explain = [this](const Explanation& asked) { explain(asked); },
         .changeForm = [this] { setForm(ShownCharacter(m_character, m_form).getNextForm()); },
         .showSkills = [this] { showSkills(false); },
         .showCombinations = showCombinations,
         .isOpening = !std::exchange(m_wasSeen, true)});
}

engine::Node* CharacterDetailScene::createArenaPage() {
    const auto showHelp = [this] {
        constexpr int kHelpCategory = 6;
        constexpr int kHelp = 2;
        constexpr int kHeight = 250;
        const auto close = popups().closing();
        popups().show(UtilityForPopup::createVerticalScrollHelpPopupFromMasterData(
                          kHelpCategory, kHelp, close, ScreenPopups::BUTTON_PRIORITY, kHeight),
                      close);
    };
    // The first visit to this page opens the help unasked. The flag is stored first, so a rebuild
    // does not bring it up again.
    if (!ShownFlags::isShowedZurovezEraroStatusHelp()) {
        ShownFlags::updateShowedZurovezEraroStatusHelpFlag(true);
        showHelp();
    }
    return ArenaPage::create(getShown(), m_visit, m_arenaSkills,
                             {.explain = [this](const Explanation& asked) { explain(asked); },
                              .show =
                                  [this](ArenaPage::Skills skills) {
                                      // The choice is kept in the scene because the page that
                                      // reports it is thrown away by the rebuild. It also lasts
                                      // while other pages are shown.
                                      m_arenaSkills = skills;
                                      buildPage();
                                  },
                              .showAllSkills = [this] { showSkills(true); },
                              .showHelp = showHelp});
}

engine::Node* CharacterDetailScene::createCoopPage() {
    // Gets a function instead of a finished record, so that a call made after takeAsHeld() or a
    // change of form reads the present state.
    const CoopGrowth growth(
        *this, [this] { return getShown(); },
        [this] {
            takeAsHeld();
            buildPage();
        });
    CoopPage::Actions actions{
        .explain = [growth](CoopPage::Skill skill) { growth.explain(skill); },
        .changeForm =
            [this] {
                // Swaps 1 and 2: 3 - 1 is 2 and 3 - 2 is 1. A form of 0 counts as 1 and so turns
                // to 2.
                m_fightingForm = 3 - std::max(m_fightingForm, 1);
                buildPage();
            },
        .showHelp = [growth] { growth.showHelp(); },
        .showItems = [this] { showOwnedItems(*this, OwnedItems::ForTwoFirst); }};
    // Without the right to grow, both actions stay empty.
    if (m_visit.canGrow) {
        actions.release = [this, growth] {
            growth.release([this](bool isByLevel) { showRelease(isByLevel); });
        };
        actions.raise = [growth] { growth.raise(); };
    }
    return CoopPage::create(getShown(), actions);
}

void CharacterDetailScene::showRelease(bool isByLevel, const std::function<void()>& then) {
    // The record is fetched first but the old page stays up for the effect, so m_board must still
    // be the co-op page when this is called. The new page is built when the effect ends, and only
    // then does the caller's own step follow.
    takeAsHeld();
    // The button for the release is still there until the page is made anew: no taps meanwhile.
    static_cast<CoopPage*>(m_board)->burstLock(isByLevel, shieldUntil(*this, [this, then] {
                                                   buildPage();
                                                   if (then) {
                                                       then();
                                                   }
                                               }));
}

void CharacterDetailScene::addTurnButton() {
    const bool isFighter = m_character->piratesActiveSkillId > 0 ||
                           m_character->piratesPassiveSkillId > 0 ||
                           m_character->piratesGpAbilityId > 0;
    // The picture shows where the button leads, so pages other than the normal one point back to
    // it, unless the co-op page is next, which has a picture of its own. The place depends on the
    // page that is shown now.
    const rzlayout::Layout& look = m_pages[m_page] != Page::Normal ? CHANGE_TO_NORMAL_STATUS
                                   : isFighter                     ? CHANGE_TO_PIRATES_STATUS
                                               : CHANGE_TO_PIRATES_STATUS_SKILL_NONE;
    DetailBoard* button = DetailBoard::create({});
    constexpr engine::Point kBesideTypes{196, 404};
    const engine::Point place = m_pages[m_page] == Page::Coop ? kBesideTypes
                                : m_visit.isHighest ? PIRATES_STATUS_HELP_BUTTON.getPoint()
                                                    : CHANGE_TO_PIRATES_STATUS.getCenterPoint();
    // Wraps round after the last page: with three pages, page 2 leads to 0.
    const size_t next = (m_page + 1) % m_pages.size();
    engine::Sprite* picture = button->addPicture(
        m_pages[next] == Page::Coop ? "characterdetail_btn_change_fight_together.png"
                                    : look.getFilename(),
        place);
    button->addTap(
        picture->getBoundingBox(), [this, next] { turnTo(next); }, picture);
    getBaseLayer()->addChild(button, DEPTH_TURN);
    m_turnButton = button;
}

// A character with a single page has no such button.
void CharacterDetailScene::slideTurnButtonIn() {
    if (m_turnButton) {
        constexpr float kSeconds = 0.3f;
        UIAnimation::slidIn(m_turnButton, UIAnimation::kLocationLeft, nullptr, kSeconds);
    }
}

void CharacterDetailScene::turnTo(size_t page) {
    // Leaving the normal page carries its form over to the fight. Both forms in one cannot fight,
    // so form 0 asks first, and m_page stays as it is until the player has chosen.
    if (m_pages[m_page] == Page::Normal && m_character->hasVersusChildCharacters) {
        m_fightingForm = m_form;
        if (m_form == 0) {
            askForForm(page);
            return;
        }
    }
    m_page = page;
    buildPage();
}

void CharacterDetailScene::askForForm(size_t page) {
    RZMenuItemSprite* const back =
        UtilityForLayout::createRZMenuItemSpriteFromRZLayout(titleLookOf(m_visit).backButton);
    // A title without a button has its text there.
    if (m_visit.canGoBack && !m_visit.isHighest) {
        back->setPosition(back->getPosition() + kTitleRaised);
    }
    engine::Layer* choice = UtilityForPopup::createVersusChildCharacterSelectLayer(
        {.character = *m_character,
         .chosen =
             [this, page](engine::MenuItem* item) {
                 // The tags count from 0 and the forms from 1, so the first item gives form 1.
                 // m_form is left alone, and the normal page still shows both in one when the
                 // player turns back.
                 m_fightingForm = item->getTag() + 1;
                 m_page = page;
                 buildPage();
             },
         .backButton = back});
    // If there is no layer for the choice, the page that was shown simply stays.
    if (choice) {
        addLayerAboveSceneTitle(choice);
    }
}

void CharacterDetailScene::setForm(int form) {
    m_form = form;
    buildPage();
    // The new page is already in place beneath the mask, so a missing animation costs only the
    // effect. The mask is raised to its depth after it has been added and removes itself at its
    // end.
    if (RZSSPlayer* mask = RZSSPlayer::create("character_status_mask_anim.ssd", 1)) {
        UtilityForKorvel::addChildAt(getBaseLayer(), mask, UtilityForKorvel::getGameWindowCenter());
        getBaseLayer()->reorderChild(mask, DEPTH_MASK);
        playToEnd(mask, [mask](engine::Node*) { mask->removeFromParent(); });
    }
}

void CharacterDetailScene::switchLimitBreak() {
    // m_beforeSwitch holds the true record and also tells whether the preview is on. The first
    // call sets the record aside and shows a changed copy, the second puts it back. The copy is
    // needed because boards and popups share the record through getShown().
    if (m_beforeSwitch) {
        m_character = std::exchange(m_beforeSwitch, nullptr);
    } else {
        auto highest = std::make_shared<CharacterDataDetail>(*m_character);
        previewHighestLevelLimitBreak(*highest);
        m_beforeSwitch = std::exchange(m_character, std::move(highest));
    }
    buildPage();
}

void CharacterDetailScene::explain(const Explanation& explanation) {
    // The limit for previews is added here, so that no page has to think of it. The leading colons
    // of the call below are needed: without them the name would mean this member, which takes a
    // single argument.
    Explanation asked = explanation;
    asked.hidesArenaLevel = m_visit.isPreview;
    ::explain(*this, getShown(), asked);
}

void CharacterDetailScene::showSkills(bool isArena) {
    // The movie rests while the other scene lies on top. The form seen there is only noted here;
    // callbackFromPopScene() uses it on the way back.
    m_figure->pauseMovie(true);
    // The form that is looked at there is also shown here afterwards.
    pushSceneFromRight(new SkillViewScene(
        getShown(), isArena ? SkillViewScene::For::Arena : SkillViewScene::For::Quests,
        !isArena && m_visit.owner != CharacterVisit::Owner::Others,
        [this](int form) { m_formSeenLast = form; }));
}

// ---- story --------------------------------------------------------------------------------------

void CharacterDetailScene::openStory() {
    // The story can also be opened by the strip's button, and a long touch still waiting must not
    // fire after that.
    unschedule(&CharacterDetailScene::openStoryHeld);
    if (m_story || m_pages[m_page] != Page::Normal || m_visit.isPreview ||
        m_character->isNormalSkillBook()) {
        return;
    }
    // The finger may still be down after a long touch. Without this, lifting it would leave the
    // scene just as the story opens.
    m_isTouched = false;
    closeSceneTitle();
    // The page is only hidden, not removed; closeStory() has buildPage() replace it.
    UIAnimation::slidOut(m_board, UIAnimation::kLocationRight, engine::Hide::create());
    for (engine::Node* part : {m_strip, m_turnButton}) {
        if (part) {
            UIAnimation::slidOut(part, UIAnimation::kLocationLeft, engine::Hide::create());
        }
    }
    m_story =
        StoryPage::create({m_character, m_form}, *m_figure,
                          {.close = [this] { closeStory(); },
                           .showMovie =
                               [this] {
                                   pushScene(new ImmersiveViewScene(m_figure->getIllustMovieFile(),
                                                                    m_figure->getCopyrightFile()));
                               }});
    getBaseLayer()->addChild(m_story, DEPTH_STORY);
}

void CharacterDetailScene::closeStory() {
    // Cleared at once, so that touches and the back key count for the page again while the story
    // goes.
    std::exchange(m_story, nullptr)->leave();
    m_figure->endMovie();
    openSceneTitle();
    buildPage();
    UIAnimation::slidIn(m_board, UIAnimation::kLocationRight);
    // Needs no check for null, as the story opens only from the normal page and buildPage() has
    // just made its strip.
    UIAnimation::slidIn(m_strip, UIAnimation::kLocationLeft);
    slideTurnButtonIn();
}

// ---- touches ------------------------------------------------------------------------------------

bool CharacterDetailScene::ccTouchBegan(engine::Touch*) {
    // A touch has two possible ends: lifted early it leaves the scene, held for the long touch
    // time it sets off openStoryHeld. While the story is open or the scene is on its way out,
    // neither is started.
    m_isTouched = !m_story && !m_isLeaving;
    if (m_isTouched) {
        scheduleOnce(&CharacterDetailScene::openStoryHeld, KorvelCommon::m_long_touch_time);
    }
    return m_isTouched;
}

void CharacterDetailScene::ccTouchEnded(engine::Touch*) {
    unschedule(&CharacterDetailScene::openStoryHeld);
    // The flag is read and cleared in one step. If the story has opened in the meantime, the flag
    // is already false and the lift does nothing.
    if (std::exchange(m_isTouched, false)) {
        SoundManager::playTapSE();
        leave();
    }
}

void CharacterDetailScene::ccTouchCancelled(engine::Touch*) {
    unschedule(&CharacterDetailScene::openStoryHeld);
    m_isTouched = false;
}

// ---- ways out -----------------------------------------------------------------------------------

void CharacterDetailScene::backButtonPressed() {
    if (m_story) {
        // While the story is still sliding the key is ignored, unless a movie plays, which it may
        // always cut short.
        if (!m_story->isMoving() || m_figure->isPlaying()) {
            SoundManager::playTapSE();
            closeStory();
        }
    } else if (m_visit.canGoBack) {
        SoundManager::playTapSE();
        leave();
    } else {
        BackKeyNotAvailableToastDisplay::getInstance()->show();
    }
}

void CharacterDetailScene::leave() {
    if (m_isLeaving) {
        return;
    }
    // The mark is set only when the scene really goes. If saving the crew fails, the player stays
    // here and can leave by trying again.
    const auto pop = [this] {
        m_isLeaving = true;
        popScene();
    };
    // The crew is saved only if the character was fetched from the server during this visit.
    if (m_visit.crew && m_wasFetched) {
        saveCrew(pop, pop);
    } else {
        pop();
    }
}

// The crew must be set, which both callers check. A refusal shows its popup and goes on with
// refused when that closes. A failed request runs neither function, so the caller's step just does
// not happen.
void CharacterDetailScene::saveCrew(std::function<void()> then, std::function<void()> refused) {
    // Whatever comes of the save, the next time the player leaves without one.
    const CharacterVisit::Crew crew = *std::exchange(m_visit.crew, std::nullopt);
    if (engine::Node* refusal = crew.refuse(popups().closing(refused))) {
        popups().show(refusal, popups().closing(refused));
        return;
    }
    askServer(this, crew.save, [then = std::move(then)](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            then();
        }
    });
}

void CharacterDetailScene::grow() {
    const auto showCoop = [this] {
        const auto coop = std::ranges::find(m_pages, Page::Coop);
        // Without a co-op page nothing happens. With one, turnTo() may still ask for a form before
        // it turns.
        if (coop != m_pages.end()) {
            turnTo(coop - m_pages.begin());
        }
    };
    const auto prepare = [this](std::function<void()> then) {
        // Growth may start only after the crew is saved. If the crew is refused, the scene is left
        // instead. Since saveCrew() empties m_visit.crew, a second call goes straight on.
        m_visit.crew ? saveCrew(std::move(then), [this] { popScene(); }) : then();
    };
    openGrowthMenu(*this, m_character->userCharacterId, GrowthOrigin::Details, m_visit.growth,
                   showCoop, prepare);
}

void CharacterDetailScene::callbackFromPopScene() {
    // The page beneath the story is hidden, and closeStory() will build it anew anyway.
    if (m_story) {
        return;
    }
    // If no form was reported, the current one stands in and the page is just rebuilt, which
    // brings in what may have changed meanwhile. Another form goes through setForm() with its
    // mask. The note is emptied, so it counts for one return only.
    const int form = std::exchange(m_formSeenLast, std::nullopt).value_or(m_form);
    form == m_form ? buildPage() : setForm(form);
}

void CharacterDetailScene::callBackForApplicationWillEnterForeground() {
    // The figure is missing until begin(), and the app may come back while the pictures are still
    // loading. A movie that was playing is not resumed: it ends, and the voice takes its place.
    if (m_figure && m_figure->isPlaying()) {
        m_figure->endMovie();
        m_figure->playVoice();
    }
}
