/*
 * Builds the layers of pictures for a gacha and crossfades from one to the next. The static create
 * functions return a node without a parent; turnTo takes it as a child, while the former one fades
 * out and removes itself. lightSparks and showSteps work on the node handed over last and find
 * their pictures by the tags given when it was built. With isOpening, films start from their
 * beginning and late parts wait for marks or timers; without it, stars and name stand in their
 * final state at once.
 */
#include "scenes/gacha/GashaPictures.h"

#include "data/festival/FestivalGacha.h"
#include "engine/Sprite.h"
#include "engine/actions/Combinations.h"
#include "engine/actions/InstantActions.h"
#include "framework/core/TextFormat.h"
#include "scenes/gacha/StepPictures.h"
#include "sound/SoundManager.h"
#include "text/great_feast_ranking.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/RecursiveFade.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/bar.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZNodeAnimator.h"

using engine::Node;
using engine::Sprite;
namespace place = rzlayout::bar;

namespace {

constexpr int kButtons = 5;  // their depth
// Tags by which lightSparks and showSteps find their picture again among the children of the shown
// node, so these must be added to it directly and not deeper down.
enum Tag { kCloseSteps = 1, kSparks };
constexpr float kFade = 0.3f;

// Null without stars, or without their film.
RZSSPlayer* createStars(const OfferedGasha& gasha) {
    const std::string file = gasha.gasha.imageFileName;
    // The film holds a dummy texture that is swapped for the gacha's own picture, so one film
    // serves all gachas. createTop falls back to the still picture when this gives null.
    RZSSPlayer* stars = file.empty()
                            ? nullptr
                            : RZSSPlayer::create("gasha_top_character_anim.ssd", 1,
                                                 {{"gasha_top_character_dummy.png", file}});
    if (stars) {
        stars->setPosition(place::SELECTABLE_GASHA_TOP_SSD_POSITION.getPoint());
    }
    return stars;
}

// Prefers a shared film into which the logo's picture is put, and takes the logo's own film if the
// shared film or the picture is missing. For the type "abc" that means "gasha_logo_abc.png" in the
// shared film, or else "gasha_top_logo_abc.ssd". Null without a type or when the film can't be
// created.
RZSSPlayer* createLogo(const OfferedGasha& gasha) {
    const std::string type = gasha.gasha.logoType;
    if (type.empty()) {
        return nullptr;
    }
    const bool isForAll = gasha.gasha.isZandor();
    const std::string shared = isForAll ? "selectable_stepupgasha_zandor_logo_common.ssd"
                                        : "selectable_gasha_logo_zokusei_anim.ssd";
    const std::string picture = formatText("gasha_logo_%s.png", type.c_str());
    // Both files are needed: without the picture the shared film would have nothing to put in
    // place of its dummy.
    const bool isShared =
        UtilityForFile::isExistFile(shared) && UtilityForFile::isExistFile(picture);
    RZSSPlayer* logo =
        isShared
            ? RZSSPlayer::create(
                  shared, 1,
                  {{isForAll ? "gasha_zandor_logo_dummy.png" : "gasha_logo_dummy.png", picture}})
            : RZSSPlayer::create(formatText("gasha_top_logo_%s.ssd", type.c_str()), 1);
    if (logo) {
        logo->setPosition(place::SELECTABLE_GASHA_LOGO_SSD_POSITION.getPoint());
    }
    return logo;
}

void addLogo(Node* pictures, const OfferedGasha& gasha, bool isOpening) {
    const std::string type = gasha.gasha.logoType;
    if (type.empty()) {
        return;
    }
    if (RZSSPlayer* logo = createLogo(gasha)) {
        if (!isOpening) {
            // Outside the opening the logo is frozen where it has come to its place. A film
            // without that mark gives a negative frame, and then its last frame is taken, so 80
            // frames give frame 79.
            const int frame = logo->getFrameNoOfTag("logo_appear");
            logo->specifyFrame(frame < 0 ? logo->getTotalFrame() - 1 : frame);
            logo->pause();
        }
        pictures->addChild(logo, 2);
    }
    RZSSPlayer* spark =
        RZSSPlayer::create(formatText("gasha_top_logo_%s_fire_spark_anim.ssd", type.c_str()), 0);
    if (spark) {
        spark->setPosition(place::SELECTABLE_GASHA_FIRESPARK_SSD_POSITION.getPoint());
        // In the opening the sparks are there but stand still until lightSparks finds them by
        // their tag and lets them run.
        spark->setSuspend(isOpening);
        pictures->addChild(spark, 1, kSparks);
    }
}

void addSecret(Node* pictures, const MstGashaModel& gasha, bool isOpening) {
    if (gasha.secretImage->empty()) {
        return;
    }
    Sprite* ground =
        UtilityForLayout::createSpriteFromRZLayout(place::SELECTABLE_GASHA_SECRET_BASE);
    Sprite* secret = UtilityForLayout::safeCreateForCCSprite(gasha.secretImage);
    // The picture is a child of its base and slides in with it, so its place in the layout is made
    // relative to that of the base.
    secret->setPosition(place::SELECTABLE_GASHA_SECRET_IMAGE.getCenterPoint() -
                        place::SELECTABLE_GASHA_SECRET_BASE.getPoint());
    ground->addChild(secret);
    pictures->addChild(ground, 1);
    RZSSPlayer* const balloon =
        RZSSPlayer::create(place::SELECTABLE_GASHA_SECRET_BALOON_IMAGE.getFilename(), 0);
    if (balloon) {
        balloon->setPosition(place::SELECTABLE_GASHA_SECRET_BALOON_IMAGE.getCenterPoint());
        pictures->addChild(balloon, 2);
    }
    if (isOpening) {
        constexpr float kSeconds = 0.5f;
        UIAnimation::sliding(ground, kSeconds);
        if (balloon) {
            // The balloon doesn't start before the base has finished sliding; the delay is the
            // same constant as the slide.
            balloon->setSuspend(true);
            after(pictures, kSeconds, [balloon] { balloon->setSuspend(false); });
        }
    }
    const std::string end = gasha.displaySecretEndAt;
    // The end is split at its first blank, the part before it for the date label and the rest for
    // the time label. Without a blank both labels show the whole text, and an empty end gives no
    // labels.
    const size_t blank = end.find(' ');
    // In a node of their own: the list of steps hides and shows all that lies beside it.
    Node* const labels = Node::create();
    pictures->addChild(labels, 3);
    // In the bar's opening a mark of the balloon's film says when the texts appear.
    constexpr const char* kTime = "secretgasha_session_time";
    // The texts are hidden only if something will show them again: the bar is opening, the balloon
    // exists and its film has the mark. In all other cases they are visible from the start, as no
    // callback would come for them.
    const bool waits = isOpening && balloon && balloon->getFrameNoOfTag(kTime) >= 0;
    const auto addText = [&](const std::string& text, const rzlayout::Layout& layout) {
        auto* label =
            RZLabelAtlas::createWithLayout(text, RZLabelAtlas::FONT_TYPE_GACHA_TIME_SMALL, layout);
        label->setVisible(!waits);
        labels->addChild(label);
    };
    if (!end.empty()) {
        addText(end.substr(0, blank), place::SELECTABLE_GASHA_SECRET_EXPIRED_DATE_LABEL);
        addText(blank == std::string::npos ? end : end.substr(blank + 1),
                place::SELECTABLE_GASHA_SECRET_EXPIRED_TIME_LABEL);
    }
    if (waits) {
        balloon->setCallbackWithTag(kTime, [labels](Node*) {
            for (const auto& label : labels->getChildren()) {
                label->setVisible(true);
            }
        });
    }
}

// Wraps an item so that a tap plays the sound first and then runs the action. The action is called
// without a check, so it must not be empty.
Node* createButton(RZMenuItemSprite* item, std::function<void()> action,
                   int priority = TouchPriority::LIST - 1) {
    item->enableTapAnimation();
    item->setCallback([action = std::move(action)](engine::MenuItem*) {
        SoundManager::playTapSE();
        action();
    });
    return UtilityForLayout::packageCommonButton(item, priority);
}

void addButton(Node* pictures, RZMenuItemSprite* item, std::function<void()> action) {
    pictures->addChild(createButton(item, std::move(action)), kButtons);
}

// Fades at the film's mark, or where it ends.
void fadeAtMark(RZSSPlayer* film, float seconds, std::function<void()> gone) {
    // The film is only hidden after the fade and stays a child of its node. The caller's function
    // comes after that and may be empty.
    const auto fade = [film, seconds, gone = std::move(gone)](Node*) {
        film->runAction(engine::Sequence::create(
            {RecursiveFade::fadeOut(seconds), engine::Call::create([film, gone] {
                 film->setVisible(false);
                 if (gone) {
                     gone();
                 }
             })}));
    };
    playToMark(film, "crossfade_start", fade);
}

// The player's stocks and his place in the festival's ranking.
void addStanding(Node* pictures, const GashaPictures::Actions& actions) {
    namespace text = rzresource::great_feast_ranking;
    constexpr engine::Point kStocks{45, 240};
    constexpr engine::Point kRanking{275, 240};
    const auto& feast = FestivalGacha::getInstance();
    pictures->addChild(GashaPictures::createStocksButton(kStocks, actions.showStocks), kButtons);
    RZMenuItemSprite* ranking = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite("gasha_outage_btn_point_ranking.png"));
    ranking->setPosition(kRanking);
    // A negative rank means that the player is outside the ranking and gets a text without a
    // number; any other rank goes into the format.
    const std::string rank = feast.getRank() < 0
                                 ? text::TEXT_RANKING_OUT_OF_RANGE.get()
                                 : formatText(text::RANK_FORMAT.get(), feast.getRank());
    const engine::Size size = ranking->getContentSize();
    const std::vector<Node*> labels{
        RZLabelTTF::createNormalFont(formatText(text::TEXT_MY_POINT.get(), feast.getPoints()),
                                     FontCodes::FONT_PATTERN_12),
        RZLabelTTF::createNormalFont(rank, FontCodes::FONT_PATTERN_12)};
    for (Node* const label : labels) {
        // Anchored at the right, so that points and rank end at the same edge however long their
        // texts are.
        label->setAnchorPoint({1, 0});
    }
    auto* const figures = RZNodeAnimators::createWithSprites(labels, {0.75f, 2});
    figures->startAnimation();
    // Ten from the right edge and a little below a quarter of the height: on a button of 200 by 80
    // this is (190, 16).
    UtilityForKorvel::addChildAt(ranking, figures, {size.width - 10, size.height / 4 - 4});
    addButton(pictures, ranking, actions.showRanking);
}

}  // namespace

Node* GashaPictures::createStocksButton(const engine::Point& place,
                                        std::function<void()> showStocks) {
    const auto& feast = FestivalGacha::getInstance();
    auto* item = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite("gasha_outage_btn_stock_list.png"));
    const engine::Size size = item->getContentSize();
    item->setPosition(place);
    // The count stands centred in the lower part of the button, at (60, 12) if that is 120 by 64,
    // and turns red when there are too many stocks.
    UtilityForKorvel::addChildAt(
        item,
        RZLabelTTF::createWithColor(
            formatText("%d/%d", feast.getStockCount(), FestivalGacha::MOST_STOCKS),
            FontCodes::FONT_PATTERN_12,
            feast.hasTooManyStocks() ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_WHITE),
        {size.width / 2, size.height / 4 - 4}, {0.5f, 0});
    return createButton(item, std::move(showStocks));
}

// The first node appears at once, as there is nothing to fade from. Later ones fade in while the
// old one fades out, so for a short time both are children; m_shown already means the new one.
void GashaPictures::turnTo(Node* next) {
    if (m_shown) {
        // Ends a fade-in that may still be running, which would otherwise work against the
        // fade-out.
        m_shown->stopAllActions();
        engine::Node* const old = m_shown;
        old->runAction(
            engine::Sequence::create({RecursiveFade::fadeOut(kFade),
                                      engine::Call::create([old] { old->removeFromParent(); })}));
        // Made transparent before it is added, so that it isn't seen in full before its fade
        // begins.
        UtilityForKorvel::setAllOpacity(next, 0);
        next->runAction(RecursiveFade::fadeIn(kFade));
    }
    addChild(next);
    m_shown = next;
}

void GashaPictures::lightSparks() {
    if (auto* const sparks = m_shown ? m_shown->getChildByTag(kSparks) : nullptr) {
        // The cast relies on addLogo giving this tag to nothing but an RZSSPlayer.
        static_cast<RZSSPlayer*>(sparks)->setSuspend(false);
    }
}

// Needs a node from turnTo first, since m_shown isn't checked here. It sets the visibility of each
// direct child, so a child that is hidden for a reason of its own would appear when the list
// closes; such things belong one level deeper.
void GashaPictures::showSteps(bool areShown) {
    for (const auto& picture : m_shown->getChildren()) {
        const int tag = picture->getTag();
        picture->setVisible(tag == kCloseSteps ? areShown : !areShown);
    }
}

Node* GashaPictures::createTop(const OfferedGasha& gasha, bool isOpening) {
    Node* pictures = Node::create();
    const std::string file = gasha.gasha.imageFileName;
    if (!file.empty()) {
        Node* stars = nullptr;
        if (RZSSPlayer* player = createStars(gasha)) {
            if (!isOpening) {
                // Outside the opening the stars are shown as they look at the end of their film.
                player->tail();
                player->pause();
            }
            stars = player;
        } else {
            stars = UtilityForLayout::safeCreateForCCSprite(file);
            stars->setPosition(place::SELECTABLE_GASHA_TOP_SSD_POSITION.getPoint());
        }
        pictures->addChild(stars);
    }
    addLogo(pictures, gasha, isOpening);
    return pictures;
}

// Tells the caller how far the entrance has come: sparks and appears at marks of the logo's film,
// named once the logo has faded away. Without a logo all three are called here, in that order and
// before the node is returned, so they must not count on having it yet. None of them may be empty.
Node* GashaPictures::createEntrance(const OfferedGasha& gasha, const Entrance& entrance) {
    constexpr float kStars = 0.5f;
    constexpr float kLogo = 1;
    Node* pictures = Node::create();
    if (RZSSPlayer* stars = createStars(gasha)) {
        fadeAtMark(stars, kStars, {});
        pictures->addChild(stars);
    }
    // The festival's name is only shown at the top, and nothing waits for it.
    RZSSPlayer* const logo = gasha.isFestival() ? nullptr : createLogo(gasha);
    for (const auto& [mark, then] :
         {std::pair{"fire_spark_start", entrance.sparks}, {"logo_appear", entrance.appears}}) {
        // A mark that is missing, or lies on the very first frame, isn't waited for; its function
        // is called right away so that the bar's opening doesn't hang.
        if (logo && logo->getFrameNoOfTag(mark) > 0) {
            logo->setCallbackWithTag(mark, [then](Node*) { then(); });
        } else {
            then();
        }
    }
    if (logo) {
        fadeAtMark(logo, kLogo, entrance.named);
        pictures->addChild(logo, 1);
    } else {
        entrance.named();
    }
    return pictures;
}

Node* GashaPictures::createPromises(const OfferedGasha& gasha, const Actions& actions,
                                    bool isOpening) {
    Node* pictures = Node::create();
    addSecret(pictures, gasha.gasha, isOpening);
    // A free draw of ten takes the place of the coming step, with its row as well as its buttons,
    // even if it has no film to show there.
    const bool isForTen = gasha.freeSchedule && gasha.freeSchedule->isFree10Gasha();
    if (isForTen) {
        const std::string& file = gasha.freeSchedule->getAppealSsdFileName();
        if (RZSSPlayer* appeal = file.empty() ? nullptr : RZSSPlayer::create(file, 0)) {
            appeal->setPosition(place::SELECTABLE_GASHA_APPEAL_LAYOUT.getPoint());
            pictures->addChild(appeal);
        }
    } else if (const GashaStep* const step = gasha.comingStep()) {
        Node* row = StepPictures::createRow(*step, gasha.isFestival());
        row->setPosition(place::SELECTABLE_GASHA_APPEAL_LAYOUT.getPoint());
        pictures->addChild(row);
    }
    if (gasha.comingStep() && !isForTen) {
        // Opening and closing call the same action, so the caller has to keep track of whether the
        // list is shown and pass that to the method showSteps.
        addButton(pictures,
                  UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
                      place::SELECTABLE_GASHA_BTN_STEP_DETAIL_OPEN),
                  actions.showSteps);
        // Lies before the list of steps.
        Node* const close = createButton(UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
                                             place::SELECTABLE_GASHA_BTN_STEP_DETAIL_CLOSE),
                                         actions.showSteps, TouchPriority::LIST - 4);
        // Hidden until showSteps(true), which shows this button by its tag and hides its
        // neighbours.
        close->setVisible(false);
        pictures->addChild(close, kButtons, kCloseSteps);
    }
    // The festival's buttons come before the coins: a festival with coin type 1 shows only the
    // buttons. Otherwise type 1 gives the red picture, 2 the silver one, and other types nothing.
    if (gasha.isFestival()) {
        addStanding(pictures, actions);
    } else if (const int type = gasha.currentGasha().coinType; type == 1 || type == 2) {
        pictures->addChild(UtilityForLayout::createSpriteFromRZLayout(
            type == 1 ? place::SELECTABLE_GASHA_APPEAL_GIFT_COIN_RED
                      : place::SELECTABLE_GASHA_APPEAL_GIFT_COIN_SILVER));
    }
    return pictures;
}
