/*
 * Leads the player through the opening of an event: a film, a talk about the character to be won,
 * the change of league, and then the areas. It begins once the pictures are loaded. Each part
 * starts with beginPart(), which throws away the node of the part before, and moves on through the
 * end of an animation, a tap or the skip button. leave() notes the visit and changes the scene.
 */
#include "scenes/boardgame/BoardOpeningScene.h"

#include "data/boardgame/BoardBoosts.h"
#include "data/boardgame/BoardVisits.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/character/CharacterDataFactory.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/boardgame/BoardAreasScene.h"
#include "scenes/boardgame/BoardFilms.h"
#include "sound/SoundManager.h"
#include "text/mapgame_opening.h"
#include "ui/animation/After.h"
#include "ui/animation/TapTalk.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/layout/mapgame_opening.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/FadeLayer.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Sprite;
using namespace rzlayout::mapgame_opening;

namespace {

constexpr engine::Point kOpeningMiddle = UtilityForKorvel::getGameWindowCenter();
constexpr int kFade = 2000;  // above all parts

// May be empty, so callers have to check it before they read a field.
auto row() {
    return boardEvent().displayableEvents.current();
}

// 0 for none.
int leagueNumber(int league) {
    // An id without a master row gives 0 as well, which showLeagues() takes as nothing to compare.
    const auto* const found = masterRow<MstMapGameLeagueModel>(league);
    return found ? found->leagueNumber.value() : 0;
}

std::string iconOfPicked(size_t index) {
    const auto& picked = BoardBoosts::getInstance().getPickedCharacters();
    // An index past the end is allowed: with one character picked, index 1 gives
    // character_none.png.
    return index < picked.size()
               ? UtilityForCharacter::getCharacterIconFilename(static_cast<int>(picked[index]))
               : "character_none.png";
}

}  // namespace

void BoardOpeningScene::initAppearance() {
    setBackground(boardEvent().getCurrentDepartureDisplayFilename());
    SoundManager::fadeOutAndPlayBGM("bgm_map_openig.ogg");
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    // A copy, because the character to be won is added to the list for loading and must not end up
    // among the picked ones.
    std::vector<int64_t> characters = BoardBoosts::getInstance().getPickedCharacters();
    if (const auto current = row()) {
        characters.push_back(current->rewardCharacterId);
    }
    // Only ids from 1 up are loaded: {12, 0, 57} becomes {12, 57}.
    std::erase_if(characters, [](int64_t id) { return id < 1; });
    loadResources(this, m_resources, RESOURCE_CHARACTERS, characters,
                  {this, &BoardOpeningScene::showFilm});
}

void BoardOpeningScene::beginPart() {
    // Cleared first, so a tap can't run the action of the part that is going. A part that wants
    // taps has to set m_tapped after this call.
    m_tapped = nullptr;
    if (m_part) {
        m_part->removeFromParent();
    }
    m_part = Node::create();
    getBaseLayer()->addChild(m_part);
    startFade(kFade);
}

void BoardOpeningScene::ccTouchEnded(engine::Touch*) {
    // Taken out before it runs: the action calls beginPart(), which would otherwise clear the
    // function in the middle of its own call. It also makes a second tap do nothing.
    if (const auto action = std::exchange(m_tapped, nullptr)) {
        action();
    }
}

void BoardOpeningScene::showFilm() {
    beginPart();
    // A tap cuts the film short only when the event allows it or there is no event at all.
    // Otherwise the end of the film is the one way on.
    if (const auto current = row(); !current || current->openingSkip) {
        m_tapped = [this] { greet(); };
    }
    BoardFilms::play(m_part, rzresource::mapgame_opening::OPENING_MOVIE_ANIM, kOpeningMiddle,
                     [this] { greet(); });
}

// ---- who can be won ----

void BoardOpeningScene::greet() {
    beginPart();
    SoundManager::fadeOutAndPlayBGM("bgm_11_deep_emotion.ogg");
    const auto current = row();
    Node* const names = Node::create();
    // Stays hidden until the talk reaches its mark print_rewardchara_name. The node lies at depth
    // 2, over the talk at 1 and under the skip button at 3.
    names->setVisible(false);
    m_part->addChild(names, 2);
    TapTalk::Extras extras{
        .place = kOpeningMiddle,
        .marks = {{"print_rewardchara_name", [names] { names->setVisible(true); }}}};
    if (current) {
        addNames(names);
        // Gives the files to be shown for three pictures named in the animation. Without a current
        // event the list stays empty.
        extras.pictures = {
            {"character_c2_dummy.png", UtilityForCharacter::getCroppingCharacterEntireFilename(
                                           static_cast<int>(current->rewardCharacterId))},
            {"character_t1_dummy_01.png", iconOfPicked(0)},
            {"character_t1_dummy_02.png", iconOfPicked(1)}};
    }
    // When the talk ends, the part is darkened from above, rests for a second, and then goes on to
    // where the skip button leads directly.
    const auto rest = [this] {
        constexpr float kRest = 1;
        FadeLayer* const dark = FadeLayer::create({0, 0, 0, 0});
        m_part->addChild(dark, kFade);
        dark->end([this, dark] { after(dark, kRest, [this] { showLeagues(); }); });
    };
    m_part->addChild(TapTalk::create("mapgame_ysolde_commentary_anim.ssd", rest, extras), 1);
    addSkipButton();
}

// Reads the current event without a check, so it may be called only while there is one; greet()
// sees to that.
void BoardOpeningScene::addNames(Node* names) const {
    const auto character = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(row()->rewardCharacterId));
    if (!character) {
        return;
    }
    const auto add = [names](const std::string& text, const rzlayout::Layout& place) {
        RZSlideText* const line = RZSlideText::create(text, place);
        line->setAnchorPoint({0.5f, 0.5f});
        line->setPosition(place.getCenterPoint());
        line->startInnerScheduler();
        names->addChild(line);
    };
    // A character without a second name gets the layout for a single line, otherwise the name
    // moves to the place meant for two.
    if (character->subName.empty()) {
        add(character->name, REWARD_CHARACTER_NAME_L1);
    } else {
        add(character->name, REWARD_CHARACTER_NAME_L2);
        add(character->subName, REWARD_CHARACTER_SUBNAME);
    }
}

void BoardOpeningScene::addSkipButton() {
    RZMenuItemSprite* const skip =
        UtilityForLayout::createRZMenuItemSpriteFromRZLayout(SKIP_BUTTON);
    // Without the button the talk simply runs to its end.
    if (!skip) {
        return;
    }
    skip->setCallback([this] {
        SoundManager::playTapSE();
        showLeagues();
    });
    // Above the figure who talks.
    m_part->addChild(UtilityForLayout::packageCommonButton(skip, TouchPriority::POPUP - 2), 3);
}

// ---- the player's league ----

void BoardOpeningScene::showLeagues() {
    // The leagues are compared by number, and a larger one counts as higher: from 3 to 4 the
    // upgrade film plays, from 4 to 3 the one for a fall, and from 4 to 4 the one for staying.
    const int before = leagueNumber(boardEvent().getPreviousLeagueId());
    const int now = leagueNumber(boardEvent().getMapGameEventUserLeagueId());
    // Leaves before beginPart() is called, so the part before stays in sight while the screen
    // fades out.
    if (boardEvent().isLeagueChosen() || before == 0 || now == 0) {
        leave();
        return;
    }
    beginPart();
    SoundManager::stopBGM();
    // The film stays with its last picture.
    if (RZSSPlayer* const film =
            RZSSPlayer::create(now == before  ? "league_ranking_hold_anim.ssd"
                               : now > before ? "league_ranking_upgrade_anim.ssd"
                                              : "league_ranking_delative_anim.ssd",
                               1)) {
        film->setPosition(kOpeningMiddle);
        m_part->addChild(film);
    }
    Sprite* const frame = UtilityForLayout::createSpriteFromRZLayout(LEAGUE_FRAME);
    m_part->addChild(frame, 20);
    // The layout's file name serves as the pattern into which the number is put. Positions are
    // worked out against the size of the frame, since the pictures are its children.
    const auto add = [frame](const rzlayout::Layout& place, int league, float scale = 1) {
        Sprite* const picture =
            UtilityForLayout::safeCreateForCCSprite(formatText(place.getFilename(), league));
        picture->setScale(scale);
        picture->setPosition(place.getCenterPoint(LEAGUE_FRAME.getRect().size()));
        frame->addChild(picture);
    };
    if (now == before) {
        add(NOW_LEAGUE, now);
    } else {
        constexpr float kSmaller = 0.7f;
        add(PREV_LEAGUE, before, kSmaller);
        add(NEW_LEAGUE, now);
        // The arrow goes through the same function, but its 0 stands for no league.
        add(LEAGUE_ARROW, 0);
    }
    // Set after beginPart(), which would have cleared it. The film has no callback here and the
    // back key does nothing, so a tap is the only way on.
    m_tapped = [this] { leave(); };
}

void BoardOpeningScene::leave() {
    // The visit is noted only after the fade, just before the next scene is put in place.
    endFade([this] {
        BoardVisits::remember();
        topScene(new BoardAreasScene(BoardAreasScene::Entrance::AfterOpening));
    });
}
