#pragma once

#include <functional>

#include "data/SessionCheck.h"
#include "engine/Layer.h"
#include "net/http/ServerCall.h"

class RZSceneBase;

// Offers to go on with what was interrupted when the game ended last time. What the server doesn't
// know any more is dropped; if it still can't be asked once the line is back, the record waits for
// the next start.
class BackupRecoveryLayer : public engine::Layer {
public:
    // "done" gets the screen that goes on, or null for the home screen.
    using Done = std::function<void(RZSceneBase* next)>;
    // Tells whether a question stands, or the server is asked.
    using Asking = std::function<void(bool isAsking)>;

    // Null when there is nothing to offer. A voyage isn't offered while the stock of festival draws
    // is full. What needs no question may be done by the time that this returns.
    static BackupRecoveryLayer* create(Done done, bool isStockFull = false, Asking asking = {});

    bool init(Done done, Asking asking);
    using Layer::init;

private:
    struct Record;
    static const Record* findRecord();

    void checkNext();
    void awaitServer();
    void offer();
    void askToDiscard();
    void discard(ASYNC_RESULT told);
    void drop();
    void ask(const std::string& title, const std::string& message, std::function<void()> yes,
             std::function<void()> no);
    void end(RZSceneBase* next);

    Done m_done;
    Asking m_asking;
    const Record* m_record = nullptr;
    bool m_hasAwaitedServer = false;
};
