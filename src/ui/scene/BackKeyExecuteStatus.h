#pragma once

// Whether somebody has taken the back key that is being offered round. A layer that uses the key or
// holds it back sets it to done, and nobody else gets the key.
class BackKeyExecuteStatus {
public:
    static BackKeyExecuteStatus* instance() {
        static BackKeyExecuteStatus status;
        return &status;
    }

    void resetStatus() { m_isDone = false; }
    bool isDone() const { return m_isDone; }
    void setIsDone(bool isDone) { m_isDone = isDone; }

private:
    bool m_isDone = false;
};
