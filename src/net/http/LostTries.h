#pragma once

// Tries of any request that brought no answer, though the server may have done what they asked for.
// The answer to a later try needn't tell of that, so whoever waits for one keeps such an object.
class LostTries {
public:
    // The request agent's, as it sends a request again.
    static void add() { ++s_count; }

    // Whether there was one since the object was made.
    bool hasMore() const { return s_count != m_before; }

private:
    static inline int s_count = 0;
    int m_before = s_count;
};
