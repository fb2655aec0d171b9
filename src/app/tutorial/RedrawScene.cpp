/*
 * Runs the tutorial's gacha, in which the player may redraw his characters until he keeps a draw.
 * askState() learns from the server how far he is and leads to the lesson, to another try at
 * keeping, or to the praise. drawCrew() fetches a draw, show() plays it, and showResult() offers
 * to keep it or to go back to drawCrew(). Until keep() succeeds a draw is only for show. m_result
 * is set while a result page stands, and the steps rely on that.
 */
#include "app/tutorial/RedrawScene.h"

#include "app/tutorial/TutorialLessons.h"
#include "app/tutorial/TutorialRoad.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "data/start/StartSync.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/Login.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/ServerCall.h"
#include "resources/ContentResources.h"
#include "resources/InTutorialResourceDownloader.h"
#include "resources/ResourceController.h"
#include "scenes/gacha/GashaResult.h"
#include "scenes/gacha/GashaShow.h"
#include "scenes/gacha/RecommendedCharacters.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/bar.h"
#include "text/gasha_scene.h"
#include "text/tutorial.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/CharacterVisit.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/character_menu.h"
#include "ui/layout/tutorial.h"
#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/tutorial/FailedStep.h"
#include "ui/tutorial/Lesson.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzresource::tutorial;
using rizud::alt_json::jsonObject;
namespace look = rzlayout::tutorial;
namespace text = rzresource::bar;

namespace {

constexpr int kDraws = 10;

Drawn readDrawn(const JsonTree& reply) {
    // The count is the number asked for, even if fewer characters can be read from the reply.
    Drawn drawn{.omens = Drawn::readOmens(reply), .count = kDraws};
    const ServerObject root(reply);
    const auto appearances = root.items("appear_effects");
    const auto characters = root.items("user_characters");
    for (size_t i = 0; i < characters.size(); ++i) {
        // The two lists belong together by position. With 8 effects for 10 characters the last two
        // get a plain One instead of a read beyond the end.
        Drawn::One one =
            i < appearances.size() ? Drawn::readAppearance(appearances[i]) : Drawn::One();
        one.character = CharacterDataFactory::createCharacterDataFromJson(characters[i], true);
        one.isNew = ServerObject(characters[i]).flag("new_character");
        // Who can't be made from the reply is dropped. show() and its callbacks rely on this and
        // use the character without a check.
        if (one.character) {
            drawn.characters.push_back(std::move(one));
        }
    }
    return drawn;
}

}  // namespace

void RedrawScene::keyBackClickedForScene() {
    // Marked as done with nothing else happening, so the key doesn't lead out of this step.
    BackKeyExecuteStatus::instance()->setIsDone(true);
}

void RedrawScene::initAppearance() {
    InTutorialResourceDownloader::getInstance().workerStop();
    setBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_GASHA);
    // He isn't to wander off by the footer before he has chosen.
    getCommonMenu()->getFooter().setTouchable(false);
    setSceneTitle(rzresource::gasha_scene::RARE_GASHA, true);
    // May be null. The recommended button is then left out, and since showRecommended() is reached
    // only through it, the offer can be used there unchecked.
    m_gasha = GashaOffers::findForLesson(Login::getServerTime());
    addPanel();
    RZMenuItemSprite* const button =
        UtilityForLayout::createRZMenuItemSpriteFromRZLayout(look::SELECTABLE_GASHA_BTN_GASHA_RARE);
    button->setCallback([this] {
        // There is no lesson until askState() has led to explain(), so a tap before the server's
        // answer draws nothing.
        if (m_lesson && !isBusy()) {
            SoundManager::playTapSE();
            // The lesson moves on only when a draw has come, not at the tap; a failed call leaves
            // it at the arrow. It's checked once more because time passes between the two.
            drawCrew([this] {
                if (m_lesson) {
                    m_lesson->next();
                }
            });
        }
    });
    m_button = button;
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
    const rzlayout::Layout& band = look::SELECTABLE_GASHA_MULTIPLE_AVAIRABLE_BAND;
    if (RZSSPlayer* const film = RZSSPlayer::create(band.getFilename(), 0)) {
        film->setPosition(band.getCenterPoint());
        getBaseLayer()->addChild(film);
    }
    if (m_gasha && !m_gasha->recommended.empty()) {
        addRecommended();
    }
    startFade();
    m_isBackKeyEnabled = true;
    // Comes last, because explain() takes the arrow's place from m_button.
    askState();
}

// As a page of the gacha's bar, with the price that he doesn't pay.
void RedrawScene::addPanel() {
    for (const rzlayout::Layout* const part :
         {&look::GASHA_TUTORIAL_GASHA_BANNER_TUTORIAL, &look::SELECTABLE_GASHA_BORDER_BG,
          &look::SELECTABLE_GASHA_SCROLL_BG, &look::SELECTABLE_GASHA_SCROLL_CONSUME_POINT}) {
        getBaseLayer()->addChild(UtilityForLayout::createSpriteFromRZLayout(*part));
    }
    const auto language = RZLanguage::getCurrentLanguage();
    const bool isEastern =
        language == RZLanguage::LANGUAGE_JAPANESE || language == RZLanguage::LANGUAGE_KOREAN;
    // These digits have signs for "draws", "jewels" and the like.
    RZLabelAtlas* const price =
        RZLabelAtlas::create(isEastern ? "10+1-*;<*50." : "10+1,*;<*50",
                             RZLabelAtlas::FONT_TYPE_GASHA_WFITE_NUMBER_ICON);
    constexpr float kReadable = 1.35f;
    price->setScale(kReadable);
    price->setAnchorPoint({0, 0});
    price->setPosition(look::SELECTABLE_GASHA_CONSUME_MULTIPLE_JEWEL_DESCRIPTION_POS.getPoint());
    getBaseLayer()->addChild(price);
}

// He may have made up his mind before the game ended.
void RedrawScene::askState() {
    // Shared by the reader of the reply and the callback, as both run when this function has long
    // returned.
    const auto isFinished = std::make_shared<bool>(false);
    const auto request = [isFinished](RZHttpAgent& agent, AsyncCallback done) {
        callServer(
            agent, {.path = "/tutorial_redraw_gachas/result", .body = "{}"},
            [isFinished](const JsonTree& reply) {
                *isFinished = ServerObject(reply).flag("is_finished");
            },
            std::move(done));
    };
    askServer(this, request, [this, isFinished](ASYNC_RESULT result) {
        // Without an answer nothing can be told about the draw, so no step here would be right.
        if (result != ASYNC_RESULT_SUCCESS) {
            goToTitle();
        } else if (!*isFinished && m_result) {
            // He has chosen this draw, and still sees it.
            offerStepAgain(*this, ASYNC_RESULT_FAILURE, [this] { keep(); });
        } else if (!*isFinished) {
            // Still open and with no draw in view, so he begins with the lesson, even if he drew
            // before the game was last closed.
            explain();
        } else if (TutorialProgress::get() >= TutorialRoad::DRAWN) {
            // The device has noted the draw as well, so there is nothing to fetch and only the way
            // on is left.
            praise();
        } else {
            // He has chosen a draw, but its characters never came.
            UserCharacterModel::beginUpdate();
            askServer(this, StartSync::fetchMarked, [this](ASYNC_RESULT) { praise(); });
        }
    });
}

void RedrawScene::explain() {
    LessonArrow arrow = LessonArrow::atButton(look::BAR_RARE_GASHA_EXPLANATION_ARROW_2);
    arrow.isLarge = true;
    // The middle of the button, turned from the button's own coordinates into the world's: for a
    // size of 100x40 that is the point (50, 20) within it.
    arrow.place = m_button->convertToWorldSpace(
        {m_button->getContentSize().width / 2, m_button->getContentSize().height / 2});
    // He may look at whom he can draw first.
    m_lesson = Lesson::show(*this, {{.words = {BAR_RARE_GASHA_EXPLANATION}},
                                    {.mask = nullptr, .arrow = arrow, .isFree = true}});
}

void RedrawScene::addRecommended() {
    RZMenuItemSprite* const button = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
        look::SELECTABLE_RECOMMENDED_BTN_GASHA_RARE);
    button->setCallback([this] {
        if (m_lesson && !isBusy()) {
            SoundManager::playTapSE();
            std::vector<int64_t> ids;
            for (const RecommendedCharacter& character : m_gasha->recommended) {
                ids.push_back(character.characterId);
            }
            // A second list, because faces and voices are added to it for the download, while
            // loadResources() below needs the bare character ids.
            std::vector<int64_t> contents = ids;
            ContentResources::addFacesAndVoices(contents);
            // Runs after the download, so it keeps its own copy of the ids. The files have to be
            // on the device before they are loaded, and loaded before showRecommended() opens the
            // list.
            const auto downloaded = [this, ids] {
                ResourceController::getInstance().holdFacesAndVoices();
                loadResources(this, m_characters, RESOURCE_CHARACTERS, ids,
                              {this, &RedrawScene::showRecommended});
            };
            addLayerAboveAllFront(
                ResourceUpdateLayer::create(RESOURCE_CHARACTERS_WITH_VOICE, contents, downloaded));
        }
    });
    getBaseLayer()->addChild(UtilityForLayout::packageCommonButton(button, TouchPriority::LIST));
}

void RedrawScene::showRecommended() {
    popups().add(RecommendedCharacters::create(*this, *m_gasha));
}

void RedrawScene::drawCrew(std::function<void()> done) {
    // The reply's reader fills it and the callback below hands it on. Sharing keeps it alive until
    // the show and its result have finished with it.
    const auto drawn = std::make_shared<Drawn>();
    const auto request = [drawn](RZHttpAgent& agent, AsyncCallback answered) {
        callServer(
            agent,
            {.path = "/tutorial_redraw_gachas/execute.json",
             .body = jsonObject({{"total", kDraws}})},
            [drawn](const JsonTree& reply) { *drawn = readDrawn(reply); }, std::move(answered));
    };
    askServer(this, request, [this, drawn, done](ASYNC_RESULT result) {
        // A reply without a single usable character counts as a failure too, since there would be
        // nothing to show. The new try carries "done" along, so the lesson isn't lost over it.
        if (result != ASYNC_RESULT_SUCCESS || drawn->characters.empty()) {
            offerStepAgain(*this, result, [this, done] { drawCrew(done); });
            return;
        }
        show(drawn);
        done();
    });
}

void RedrawScene::show(const std::shared_ptr<const Drawn>& drawn) {
    if (m_result) {
        m_result->removeFromParent();
        // Cleared together with the node, because askState() takes a set m_result for a draw still
        // in view.
        m_result = nullptr;
    }
    getCommonMenu()->setVisible(false);
    // Who came in an earlier draw is shown in short, though nobody is the player's yet.
    const auto shown = std::make_shared<Drawn>(*drawn);
    for (Drawn::One& one : shown->characters) {
        // Done on a copy, so the result page keeps the server's marks. Someone who is new in the
        // first and second draw is shown as new in the first only.
        one.isNew = one.isNew && !m_seen.contains(one.character->characterId);
    }
    addLayerAboveAllFront(GashaShow::create(
        {.drawn = shown,
         .resources = m_pictures,
         .showDetail = [this](
                           const CharacterDataDetail& character,
                           std::function<void()> then) { showDetail(character, std::move(then)); },
         .finished =
             [this, drawn] {
                 // Noted when the show has ended and not when the draw comes, so a draw never
                 // counts against itself.
                 for (const Drawn::One& one : drawn->characters) {
                     m_seen.insert(one.character->characterId);
                 }
                 showResult(*drawn);
             }}));
}

void RedrawScene::showDetail(const CharacterDataDetail& character, std::function<void()> then) {
    // Waits in the member while the other scene is open; callbackFromPopScene() hands control back
    // to the show.
    m_detailClosed = std::move(then);
    // The server doesn't know yet that he is the player's.
    CharacterVisit visit = CharacterVisit::drawn();
    visit.canMark = visit.asksServer = false;
    // If nothing was opened, nothing will be closed either. The show would wait for "then" for
    // good, so it's called right here.
    if (!visit.of(character).open(*this)) {
        callbackFromPopScene();
    }
}

void RedrawScene::callbackFromPopScene() {
    // The member is emptied before the call, so the show may ask for the next detail from within
    // it. It's also empty after a visit from the result page, and then nothing happens.
    if (const auto closed = std::exchange(m_detailClosed, {})) {
        closed();
    }
}

void RedrawScene::showResult(const Drawn& drawn) {
    constexpr int kAbovePage = 10;
    constexpr engine::Point kPlace{160, 96};
    getCommonMenu()->setVisible(true);
    // Makes room for the result and stays away through further draws, until praise() brings it
    // back.
    getCommonMenu()->getFooter().setVisible(false);
    m_result = engine::Node::create();
    getBaseLayer()->addChild(m_result, kAbovePage);
    m_result->addChild(GashaResult::create(drawn, [this](const CharacterDataDetail& character) {
        if (!isBusy()) {
            CharacterVisit visit = CharacterVisit::picker();
            visit.canMark = visit.asksServer = false;
            visit.of(character).open(*this);
        }
    }));
    const auto decide = [this] {
        // Both answers pass through a second question, since neither can be taken back: keeping
        // ends the redraws, and redrawing gives up this draw.
        ask(text::GASHA_REDO_CONFIRM_DECISION_POPUP, [this] { keep(); });
    };
    const auto redraw = [this] {
        // Nothing is left to do after a redraw, as the lesson already moved on with the first one.
        ask(text::GASHA_REDO_CONFIRM_REDO_POPUP, [this] { drawCrew([] {}); });
    };
    const Popup question{
        .rows = {text::GASHA_REDO_POPUP},
        .buttons = {{text::GASHA_REDO_DECISION, decide}, {text::GASHA_REDO_REDO, redraw}}};
    RZPopupWindow* const window = question.create(TouchPriority::LIST - 1);
    window->setPosition(kPlace);
    // A child of the result, so that removing m_result takes the question along.
    m_result->addChild(window);
}

void RedrawScene::ask(const rzresource::StringResource& question, std::function<void()> yes) {
    // A tap while the scene is busy is dropped, not kept for later, so two questions or calls
    // don't pile up.
    if (!isBusy()) {
        popups().show({.rows = {question}, .buttons = {Popup::yes(std::move(yes)), Popup::no()}});
    }
}

// The characters are his from now on.
void RedrawScene::keep() {
    const auto request = [](RZHttpAgent& agent, AsyncCallback done) {
        callServer(
            agent, {.path = "/tutorial_redraw_gachas/finish", .body = "{}"},
            [](const JsonTree& reply) {
                // What he owns is taken from this reply and not from the draw that was shown, so
                // the server has the last word.
                for (const yajl_val character : ServerObject(reply).items("user_characters")) {
                    CharacterDataManager::takeCharacter(character);
                }
            },
            std::move(done));
    };
    askServer(this, request, [this](ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            askState();  // it may have happened all the same
            return;
        }
        // From now on askState() goes straight to praise() if he comes back here with the choice
        // made.
        TutorialProgress::set(TutorialRoad::DRAWN);
        // The jewels that he was lent are gone.
        getCommonMenu()->getHeader().updateUserData();
        praise();
    });
}

void RedrawScene::praise() {
    // There is no result page when askState() leads here directly.
    if (m_result) {
        m_result->removeFromParent();
        m_result = nullptr;
    }
    getCommonMenu()->getFooter().setVisible(true);
    // The next part of the tutorial begins only when he has followed the menu to the deck.
    TutorialLessons::leadThroughMenu(*this, {{.words = {BAR_RARE_GASHA_PRAISE}}},
                                     rzlayout::character_menu::DECK,
                                     [this] { TutorialRoad::goOn(*this, TutorialRoad::CREW); });
}
