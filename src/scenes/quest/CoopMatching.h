#pragma once

#include <functional>
#include <optional>

#include "battle/data/QuestChoice.h"
#include "battle/run/BattleEnd.h"
#include "data/social/LiveRoom.h"
#include "net/http/ServerCall.h"

class RZPopupWindow;
class RZSceneBase;

namespace Quest {

// Finds somebody to play with, unless the player has met him already, and fetches his crew. The
// player sees that it goes on, and may give up.
class CoopMatching : public WeakTarget, public LiveRoomListener {
public:
    // Why there is nobody; nothing when he is found.
    using Done = std::function<void(std::optional<BattleEnd> refusal)>;
    CoopMatching(RZSceneBase& scene, QuestChoice& quest, Done done);
    ~CoopMatching() override;

    void begin();
    // Once a frame.
    void poll();
    void roomChanged() override;
    // The back key answers the popup that says that nobody was found. False while there is none.
    bool goBack();

private:
    bool isTrial() const;

    void signedIn(bool isSignedIn);
    void requested(int result);
    void wait();
    void readResult(yajl_val result);
    void askForResult();
    void resultCame(int result);
    void enterTrialRoom();
    void greet();
    void cancel();
    // Ends the search on the server. Whoever was found in that moment has paid and waits: the
    // battle begins.
    void withdraw(std::function<void()> nobodyFound);
    void fail();
    void matched();
    void end(bool isMatched);
    void call(const std::string& path, const std::string& body,
              std::function<void(yajl_val reply)> read, std::function<void(int result)> done,
              HTTPERROR_HANDLING_TYPE refusal = HTTPERROR_HANDLING_NOTICE);
    void show(RZPopupWindow* popup);
    void closePopup();

    RZSceneBase& m_scene;
    CoopBattle& m_battle;
    const int m_questId;
    const int m_areaId;
    Done m_done;
    bool m_isRefused = false;
    BattleEnd m_refusal = BattleEnd::NotBegun;
    // Seconds; the next question is due then, 0 for none.
    int64_t m_nextQuestion = 0;
    int64_t m_start = 0;
    bool m_isAsking = false;
    bool m_isCancelled = false;
    // A child of the overlay.
    RZPopupWindow* m_popup = nullptr;
    bool m_hasFailed = false;
};

}  // namespace Quest
