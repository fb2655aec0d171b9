/*
 * Loads an animation with its pictures, steps through it and connects its user data with
 * callbacks. setAnimation resolves the picture names, replaces the old animation and tells the
 * marks of the first frame. While playing, the base class moves the time line; at rest, update
 * just redraws the frame that was set, and when suspended it does nothing. User data arrives in
 * userDataReached and goes on to RZSSUserDataManager. playToEnd and playToMark build on the end
 * and tag callbacks for flows that wait for the animation.
 */
#include "ui/animation/RZSSPlayer.h"

#include "engine/Texture.h"
#include "engine/TouchDispatcher.h"
#include "framework/ui/animation/LTSSBinaryLoader.h"
#include "framework/ui/animation/RZSSTextureCache.h"
#include "ui/animation/RZSSUserDataManager.h"

bool RZSSPlayer::m_noOperateSESetting = false;

RZSSPlayer* RZSSPlayer::create(const std::string& file, int loop,
                               const RZSSTextureChangeData& changes, bool withMessageRects,
                               const std::string& directory) {
    // The player is already autoreleased, so a failed load needs no cleanup here.
    RZSSPlayer* player = createEmpty(true);
    return player->setAnimation(file, loop, changes, withMessageRects, directory) ? player
                                                                                  : nullptr;
}

RZSSPlayer* RZSSPlayer::createEmpty(bool innerBatch) {
    const auto player = engine::Ref<RZSSPlayer>::adopt(new RZSSPlayer());
    player->initWithBatching(innerBatch);
    return engine::autoreleased(player);
}

RZSSPlayer::~RZSSPlayer() {
    releaseAnimation();
}

void RZSSPlayer::releaseAnimation() {
    // Comes before clearAnimation, while getTextures still lists what the old animation used.
    if (m_isUncached) {
        releaseAnimationTextures(getTextures());
    }
    clearAnimation();
}

// A file that can't be loaded leaves the player without an animation and without message
// rectangles; the old animation doesn't stay.
bool RZSSPlayer::setAnimation(const std::string& file, int loop,
                              const RZSSTextureChangeData& changes, bool withMessageRects,
                              const std::string& directory) {
    m_messageRects.clear();
    m_fileName = file;
    const std::string folder = directory.empty() ? "" : directory + "/";
    const auto loader = LTSSBinaryLoader::loadFromFile(folder + file);
    if (!loader) {
        releaseAnimation();
        return false;
    }

    const std::vector<std::string>& originals = loader->getImageFiles();
    std::vector<std::string> names = originals;
    for (const auto& change : changes) {
        // An empty name in the first change stands for the first picture: {"", "x.png"} turns
        // a.png, b.png into x.png, b.png. The changes work on each other's results, so a to b
        // followed by b to c turns a into c.
        const bool isFirstPicture = change.first.empty() && &change == &changes.front();
        const std::string original =
            isFirstPicture && !originals.empty() ? originals.front() : change.first;
        std::replace(names.begin(), names.end(), original, change.second);
    }
    // Done before the folder is put in front, since the message rectangles are looked up by the
    // bare file name.
    for (size_t i = 0; withMessageRects && i < names.size(); ++i) {
        m_messageRects.add(originals[i], names[i]);
    }
    // An empty name stays empty instead of becoming the bare folder, and keeps its place because
    // parts refer to pictures by number.
    for (std::string& name : names) {
        name = name.empty() ? name : folder + name;
    }
    AnimationTextures textures = loadAnimationTextures(names);
    releaseAnimation();  // now, since the next one often has the same pictures
    setLoop(loop);
    // The pointer to the data shares ownership with the loader, so the loader lives as long as the
    // data is in use.
    showAnimation({loader, loader->getSSData()}, std::move(textures));
    // Comes last, since user data may itself replace the animation. A callback set after this
    // method returns is too late for this telling of frame 0.
    tellDrawnUserData();
    return true;
}

void RZSSPlayer::stop() {
    pause();
    head();
}

// Lifting the suspension also starts a player that was paused before it.
void RZSSPlayer::setSuspend(bool isSuspended) {
    m_isSuspended = isSuspended;
    m_isPlaying = !isSuspended;
    setVisible(!isSuspended);
}

int RZSSPlayer::getTotalFrame() const {
    return hasAnimation() ? static_cast<int>(getLTSSDataHandle()->frames.size()) : 0;
}

int RZSSPlayer::head() {
    clearLoopCount();
    setFrameNo(0);
    return 0;
}

// Setting the count to the limit makes isEndOfAnimation true; with a limit of 0 the animation
// still counts as endless.
int RZSSPlayer::tail() {
    setLoopCount(getLoop());
    setFrameNo(getTotalFrame() - 1);
    return getFrameNo();
}

// Leaving the last frame counts as a pass. With 30 frames and a limit of 2, the first step from
// frame 29 goes to 0 and the second stays on 29. Unlike prev, it draws at once and tells the
// marks, in that order, because the telling refers to the frame drawn last.
int RZSSPlayer::next() {
    int frame = getFrameNo() + 1;
    if (frame >= getTotalFrame()) {
        setLoopCount(getLoopCount() + 1);
        frame = isEndOfAnimation() ? getTotalFrame() - 1 : 0;
    }
    setFrameNo(frame);
    if (hasAnimation()) {
        drawFrame(frame);
        tellDrawnUserData();
    }
    return frame;
}

// Going back past frame 0 counts as a pass too; the player then rests on frame 0 if that reached
// the limit, or else goes on from the last frame.
int RZSSPlayer::prev() {
    int frame = getFrameNo() - 1;
    if (frame < 0) {
        setLoopCount(getLoopCount() + 1);
        frame = isEndOfAnimation() ? 0 : getTotalFrame() - 1;
    }
    setFrameNo(frame);
    return frame;
}

// A player without an animation counts as ended, so playToEnd doesn't wait for it.
bool RZSSPlayer::isEndOfAnimation() const {
    return !hasAnimation() || (getLoop() != 0 && getLoopCount() >= getLoop());
}

bool RZSSPlayer::isSkipOfAnimation() const {
    return m_skipFrame != -1 && getFrameNo() < m_skipFrame;
}

// With a skip frame of 40, a touch at frame 12 jumps to 40 and uses the skip up. A touch at 40 or
// later changes nothing and leaves the skip set.
void RZSSPlayer::touchEnded() {
    if (isSkipOfAnimation()) {
        setFrameNo(m_skipFrame);
        m_skipFrame = -1;
    }
}

// Colours both the player itself and its parts. Values belong in 0 to 255, as the casts keep just
// the low eight bits: 256 becomes 0.
void RZSSPlayer::setColor(int red, int green, int blue) {
    const engine::Color3 color{static_cast<uint8_t>(red), static_cast<uint8_t>(green),
                               static_cast<uint8_t>(blue)};
    setColor(color);
    setPartColor(color);
}

void RZSSPlayer::update(float dt) {
    if (m_isPlaying) {
        LTSSPlayer::update(dt);
    } else if (!m_isSuspended && hasAnimation()) {
        // Lets a resting player show a frame set by head, tail or prev without moving on.
        redrawFrame(getFrameNo());
    }
}

// ---- marks --------------------------------------------------------------------------------------

void RZSSPlayer::userDataReached(const std::string* text, engine::Sprite* sprite) {
    // The text is null for a record without user data and is passed on like that.
    RZSSUserDataManager::userDataCtrl(getParent(), this, text, sprite);
}

// Replaces an earlier callback of the same tag; an empty one silences the tag.
void RZSSPlayer::setCallbackWithTag(const std::string& tag, Callback callback) {
    m_tagCallbacks[tag] = std::move(callback);
}

void RZSSPlayer::executeFunctionWithTag(const std::string& tag) {
    const auto found = m_tagCallbacks.find(tag);
    if (found != m_tagCallbacks.end() && found->second) {
        // The callback may register another one in its place.
        const Callback callback = found->second;
        callback(this);
    }
}

std::vector<std::string> RZSSPlayer::getUserData(int frame) const {
    std::vector<std::string> texts;
    if (frame >= 0 && frame < getTotalFrame()) {
        for (const LTSSPartFrameData& part : getLTSSDataHandle()->frames[frame].parts) {
            if (part.userData) {
                texts.push_back(*part.userData);
            }
        }
    }
    return texts;
}

int RZSSPlayer::getFrameNoOfTag(std::string_view tag) const {
    const std::vector<int> frames = getAllFrameNoOfTag(tag);
    return frames.empty() ? -1 : frames.front();
}

// Matches whole texts. A frame is listed once for each of its parts with the tag, so two such
// parts in frame 5 give 5, 5.
std::vector<int> RZSSPlayer::getAllFrameNoOfTag(std::string_view tag) const {
    std::vector<int> frames;
    for (int frame = 0; frame < getTotalFrame(); ++frame) {
        for (const std::string& text : getUserData(frame)) {
            if (text == tag) {
                frames.push_back(frame);
            }
        }
    }
    return frames;
}

// Keeps repeated texts, in the order of the frames. Moving them is fine because getUserData
// returns copies.
std::vector<std::string> RZSSPlayer::getAllUserDataHeadingString(std::string_view prefix) const {
    std::vector<std::string> found;
    for (int frame = 0; frame < getTotalFrame(); ++frame) {
        for (std::string& text : getUserData(frame)) {
            if (text.starts_with(prefix)) {
                found.push_back(std::move(text));
            }
        }
    }
    return found;
}

// Where no end is to come, the callback runs before this returns, and with null if there is no
// player. Otherwise it takes the place of an earlier end callback.
void playToEnd(RZSSPlayer* player, LTSSPlayer::Callback callback) {
    if (player && !player->isEndOfAnimation()) {
        player->setCallbackForEndOfAnimation(std::move(callback));
    } else {
        engine::TouchDispatcher::instance().setEnabled(true);
        callback(player);
    }
}

void playToMark(RZSSPlayer* player, const std::string& mark, LTSSPlayer::Callback callback,
                AtEnd end) {
    // The mark and the end share one kept callback, and whichever comes first takes it. It is
    // emptied before the call, so a mark reached again, even from inside the callback, does
    // nothing.
    const auto once =
        [kept = std::make_shared<LTSSPlayer::Callback>(std::move(callback))](engine::Node* film) {
            if (const auto now = std::exchange(*kept, nullptr)) {
                now(film);
            }
        };
    // If no frame has the mark, the end alone calls back.
    if (player && player->getFrameNoOfTag(mark) >= 0) {
        player->setCallbackWithTag(mark, once);
    }
    playToEnd(player, [once, end](engine::Node* ended) {
        // Holds the player through its removal, which may drop the last other reference, so that
        // the callback still gets a living node. The removal happens at the end even if the mark
        // has already used the callback.
        const engine::Ref<engine::Node> kept(ended);
        if (ended && end == AtEnd::Goes) {
            ended->removeFromParent();
        }
        once(ended);
    });
}
