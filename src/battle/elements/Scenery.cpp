/*
 * Builds the battle's background from the quest's list of files, then animates, scrolls and shakes
 * it. The constructor hangs the base and up to three views in one node. It starts the shake last,
 * because startShake() goes through m_views, which addView() has filled. From then on tick() moves
 * the players and the shake on, and also the views once a SetBGScroll event has set a speed and a
 * number of ticks. Each step of a scroll writes the views' places to the quest's backgroundState,
 * where addView() looks for them when the scenery is built again.
 */
#include "battle/elements/Scenery.h"

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/data/MapEffects.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "framework/core/FileName.h"
#include "ui/animation/MultiSsdPlayer.h"

namespace Quest {
namespace {

// Their places in the quest's list of files.
enum File : size_t { FAR, MIDDLE, NEAR, OBJECTS, AMBIENCE, BASE };
// As the save counts them.
enum Layer : size_t { FAR_LAYER, MIDDLE_LAYER, NEAR_LAYER };

constexpr engine::Point kHome{-10, 0};
constexpr engine::Point kWrapped{-522, -85};
// How far the near view moves for a distance of 1.
constexpr engine::Point kWay{-320, -53.125f};

const std::string* fileOf(const Background& background, size_t file) {
    // The size is compared first, since the list may be shorter than File. Null means that this
    // part of the scenery is left out.
    const bool isUsable = file < background.fileList.size() && !background.fileList[file].empty() &&
                          isSafeFileName(background.fileList[file]);
    return isUsable ? &background.fileList[file] : nullptr;
}

// Which share of the near view's way another one goes.
engine::Point shareOf(size_t layer, bool isDistant) {
    // Both tables are indexed by Layer. For a distance of 1 the far view goes 0.25 * -320 = -80 to
    // the side, but only -32, and nothing in height, when the view is distant.
    constexpr engine::Point kShares[]{{0.25f, 0.25f}, {0.5f, 0.5f}, {1, 1}};
    constexpr engine::Point kDistantShares[]{{0.1f, 0}, {0.25f, 0}, {1, 1}};
    return isDistant ? kDistantShares[layer] : kShares[layer];
}

// "OBJ_big_tree_01" is a big_tree.
std::string objectOf(const std::string& part) {
    constexpr size_t kStart = 4;
    // In "OBJ_big_tree_01" the last underscore is at 12, which leaves the 8 letters from 4 on. In
    // "OBJ_tree" it is at 3, so the result is empty. Callers pass only names that begin with
    // "OBJ_", so there is an underscore to find.
    const size_t end = part.rfind('_');
    return end > kStart ? part.substr(kStart, end - kStart) : std::string();
}

}  // namespace

Scenery::Scenery(BattleRun& run) : BaseScreenElement(run) {
    auto* node = engine::Node::create();
    RZSSPlayer* const base = addPlayer(BASE, *node, 10);
    // The base isn't in m_views, so it keeps this place while the views scroll.
    if (base) {
        base->setPosition(kHome);
    }
    addView(*node, FAR, FAR_LAYER);
    addView(*node, MIDDLE, MIDDLE_LAYER);
    addView(*node, NEAR, NEAR_LAYER);
    place(node, FieldDepth::Background);
    startShake(base);
    run.events->addListener<SetBGScroll>(this);
}

RZSSPlayer* Scenery::addPlayer(size_t file, engine::Node& parent, int depth) {
    const std::string* name = fileOf(m_run.battle->quest.background, file);
    RZSSPlayer* player = name ? RZSSPlayer::create(*name, 0) : nullptr;
    if (player) {
        // Stopped, because tick() moves each of m_players by one frame with next().
        player->stop();
        parent.addChild(player, depth);
        m_players.emplace_back(player);
    }
    return player;
}

void Scenery::addView(engine::Node& parent, size_t file, size_t layer) {
    auto* view = engine::Node::create();
    RZSSPlayer* player = addPlayer(file, *view, 0);
    // A view without its animation isn't entered in m_views. An index there is therefore no layer,
    // which is why each View carries its own.
    if (!player) {
        return;
    }
    if (file == NEAR) {
        addObjects(*player, *view);
    }
    // A battle that goes on does so where it was.
    const auto& kept = m_run.battle->quest.backgroundState.layers[layer];
    view->setPosition(kept.x == 0 && kept.y == 0 ? kHome : engine::Point{kept.x, kept.y});
    parent.addChild(view, 10 + static_cast<int>(layer));
    m_views.push_back({view, layer});
}

void Scenery::addObjects(const RZSSPlayer& near, engine::Node& parent) {
    const std::string* format = fileOf(m_run.battle->quest.background, OBJECTS);
    // Without a usable name npos stands for "nothing to fill in", just as it does for a name
    // without "%s".
    const size_t gap = format ? format->find("%s") : std::string::npos;
    if (gap == std::string::npos) {
        return;
    }
    std::vector<std::string> files;
    std::vector<engine::Point> points;
    for (const LTSSPartData& part : near.getLTSSDataHandle()->parts) {
        LTSSPartState state;
        if (part.name.starts_with("OBJ_") && near.getPartState(state, part.name)) {
            // Both lists grow together: the file and the point at one index belong to the same
            // object. Only the first "%s" is filled in.
            files.push_back(std::string(*format).replace(gap, 2, objectOf(part.name)));
            points.push_back({state.x, state.y});
        }
    }
    if (auto* objects = files.empty() ? nullptr : MultiSsdPlayer::create(files, points)) {
        // The objects aren't in m_players, so tick() doesn't move them. As children of the view
        // they scroll with it.
        objects->play();
        parent.addChild(objects, 20);
    }
}

void Scenery::startShake(RZSSPlayer* base) {
    const MapShake& shake = m_run.battle->quest.background.shake;
    if (shake.type == 0) {
        return;
    }
    constexpr const char* kNames[]{"far", "middle", "near"};
    std::vector<engine::Ref<engine::Node>> held;
    if (base && contains(shake.exceptTargets, "bg")) {
        held.emplace_back(base);
    }
    for (const View& view : m_views) {
        if (contains(shake.exceptTargets, kNames[view.layer])) {
            held.push_back(view.node);
        }
    }
    m_shake.start(&m_run.elements->fieldLayer(), shakeOf(shake, true), held);
}

void Scenery::tick() {
    for (const auto& player : m_players) {
        player->next();
    }
    const Battle& battle = *m_run.battle;
    const std::vector<int>& waves = battle.quest.background.shake.waves;
    // The list counts waves from 1 and progress.wave from 0, so an entry of 1 means wave 0. An
    // empty list means all waves.
    const bool isInWave = waves.empty() || contains(waves, battle.progress.wave + 1);
    const bool isShaking = isInWave && !battle.taps.hasPartyActed();
    // One of the two is called on each tick, also when nothing has changed, so both have to bear
    // being repeated.
    isShaking ? m_shake.resume() : m_shake.suspend();
    m_shake.tick();
    if (m_ticksLeft > 0) {
        scroll();
    }
}

void Scenery::hear(const SetBGScroll& event) {
    // With 0 ticks the speed would be a division by zero, and tick() wouldn't call scroll(), which
    // lets go of the wait.
    if (event.ticks > 0) {
        m_speed = kWay * (event.distance / event.ticks);
        m_ticksLeft = event.ticks;
        m_wait = m_run.waits->hold(Wait::Scroll);
    }
}

void Scenery::scroll() {
    QuestData& quest = m_run.battle->quest;
    for (const View& view : m_views) {
        const engine::Point share = shareOf(view.layer, quest.background.scrollDistantView);
        engine::Point point =
            view.node->getPosition() + engine::Point{m_speed.x * share.x, m_speed.y * share.y};
        if (quest.background.scrollRepeatView) {
            // What goes beyond the end is dropped: from x = -520 a step of -8 leads to -528, and
            // the view stands exactly at kHome.
            point = point.x > 0 ? kWrapped : point.x < kWrapped.x ? kHome : point;
        }
        view.node->setPosition(point);
        quest.backgroundState.layers[view.layer] = {point.x, point.y};
    }
    if (--m_ticksLeft == 0) {
        // Letting go of the hold ends Wait::Scroll, for which PostWaveScript waits.
        m_wait.reset();
    }
}

Shake shakeOf(const MapShake& shake, bool repeats) {
    const auto listOr = [](const std::vector<int>& list, int single) {
        // A list goes before the single value, and a single 0 counts as none.
        return list.empty() && single != 0 ? std::vector{single} : list;
    };
    const std::vector<int> pauses =
        repeats ? listOr(shake.intervalFrames, shake.intervalFrame) : std::vector<int>();
    // With frame 30, intervalFrame 0 and both lists empty, durations are {30}, pauses stay empty
    // and the shake comes once. With intervalFrame 60 the pauses are {60} and it repeats.
    return {.type = static_cast<ShakeType>(shake.type),
            .durations = listOr(shake.frames, shake.frame),
            .width = shake.w,
            .height = shake.h,
            .fades = shake.fade,
            .pauses = pauses,
            // A shake with one length and no pauses comes only once.
            .repeats = repeats && (!pauses.empty() || !shake.frames.empty())};
}

}  // namespace Quest
