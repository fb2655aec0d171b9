#pragma once

// Base of everything that keeps the player's data in memory. When the local database was made anew
// (another account, a tutorial started over), emptyAll() empties them together.
class AccountCache {
public:
    static void emptyAll();

    AccountCache(const AccountCache&) = delete;
    AccountCache& operator=(const AccountCache&) = delete;

protected:
    AccountCache();
    ~AccountCache();

    virtual void empty() = 0;
};
