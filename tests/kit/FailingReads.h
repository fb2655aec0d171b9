#pragma once

// Lets each question to the player's tables fail whose number divides by "interval", for as long as
// the object lives. The database has to be opened after a call of prepare().
class FailingReads {
public:
    static void prepare();

    explicit FailingReads(int interval);
    ~FailingReads();
    // So many have failed since it was asked.
    static int takeCount();
    FailingReads(const FailingReads&) = delete;
    FailingReads& operator=(const FailingReads&) = delete;
};
