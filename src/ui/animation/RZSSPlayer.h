#pragma once

#include <concepts>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "ui/animation/LTSSPlayer.h"
#include "ui/animation/RZSSMsgRectList.h"

// Pictures to load in place of those that an animation names, in order; a later change sees the
// earlier ones. An empty first name stands for the animation's first picture.
using RZSSTextureChangeData = std::vector<std::pair<std::string, std::string>>;

// The player that screens use: an animation by its file name, which plays at once.
class RZSSPlayer : public LTSSPlayer {
public:
    // Null when the animation is missing or damaged; it then counts as ended, see playToEnd().
    // A loop of 0 repeats for ever.
    static RZSSPlayer* create(const std::string& file, int loop,
                              const RZSSTextureChangeData& changes = {},
                              bool withMessageRects = false, const std::string& directory = {});
    // An empty player. Without inner batching, parts keep their blend types.
    static RZSSPlayer* create(std::same_as<bool> auto innerBatch) {
        return createEmpty(innerBatch);
    }

    ~RZSSPlayer() override;

    // False, and without an animation, when the file is missing or damaged.
    bool setAnimation(const std::string& file, int loop, const RZSSTextureChangeData& changes = {},
                      bool withMessageRects = false, const std::string& directory = {});
    const std::string& getFileName() const { return m_fileName; }

    void play() { m_isPlaying = true; }
    void pause() { m_isPlaying = false; }
    // Pauses and goes back to the first frame.
    void stop();
    // Hides and freezes the player, or lets it go on.
    void setSuspend(bool isSuspended);

    // ---- by hand; all answer the new frame ----
    int head();
    int tail();
    int next();  // draws it at once
    int prev();
    void specifyFrame(int frame) { setFrameNo(frame); }

    int getTotalFrame() const;
    int getCurrentFrame() const { return getFrameNo(); }
    // An animation that isn't there has ended, too.
    bool isEndOfAnimation() const;

    // A tap leads to the skip frame, once.
    void setSkipFrame(int frame) { m_skipFrame = frame; }
    bool isSkipOfAnimation() const;
    void touchEnded();

    // Mirrored from left to right.
    void setReverse(bool isMirrored) { setMirrored(isMirrored); }
    using Sprite::setColor;
    void setColor(int red, int green, int blue);
    void clearColor() { setColor(255, 255, 255); }
    // Lets the textures go with the animation.
    void setNoCache(bool isUncached) { m_isUncached = isUncached; }
    void setEnablePlaySE(bool isEnabled) { m_isSilent = !isEnabled; }
    bool isSilent() const { return m_isSilent; }

    // ---- marks: texts that frames carry ----
    // Called each time the player passes a mark whose first word is the tag.
    void setCallbackWithTag(const std::string& tag, Callback callback);
    template <class Target, class Owner, class... Player>
    void setCallbackWithTag(const std::string& tag, Target* target,
                            void (Owner::*function)(Player*...)) {
        setCallbackWithTag(tag, makeCallback(target, function));
    }
    void executeFunctionWithTag(const std::string& tag);
    std::vector<std::string> getUserData(int frame) const;
    std::vector<std::string> getUserData() const { return getUserData(getFrameNo()); }
    // The first frame that carries the text, or -1.
    int getFrameNoOfTag(std::string_view tag) const;
    std::vector<int> getAllFrameNoOfTag(std::string_view tag) const;
    std::vector<std::string> getAllUserDataHeadingString(std::string_view prefix) const;

    // ---- where the pictures leave room for a message ----
    void updateMsgRect() { m_messageRects.update(*this); }
    void eraseMsgRect() { m_messageRects.eraseFront(); }
    engine::Rect getMsgRect() const { return m_messageRects.front(); }

    void update(float dt) override;

    // What new players start with: whether they leave out the sounds of their animations.
    static bool m_noOperateSESetting;

protected:
    void userDataReached(const std::string* text, engine::Sprite* sprite) override;

private:
    static RZSSPlayer* createEmpty(bool innerBatch);
    void releaseAnimation();

    std::string m_fileName;
    std::map<std::string, Callback, std::less<>> m_tagCallbacks;
    RZSSMsgRectList m_messageRects;
    int m_skipFrame = -1;
    bool m_isPlaying = true;
    bool m_isSuspended = false;
    bool m_isUncached = false;
    bool m_isSilent = m_noOperateSESetting;
};

// For flows that wait for an animation: calls back at its end, or at once, with touches enabled,
// when there is no animation.
void playToEnd(RZSSPlayer* player, LTSSPlayer::Callback callback);
// The same for a mark on the way, or the end if that comes first. The animation plays on after the
// mark; then its last picture stays, or it goes.
enum class AtEnd { Stays, Goes };
void playToMark(RZSSPlayer* player, const std::string& mark, LTSSPlayer::Callback callback,
                AtEnd end = AtEnd::Stays);
