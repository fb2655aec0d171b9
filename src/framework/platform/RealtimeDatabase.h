#pragma once

#include <cstdint>
#include <functional>
#include <string>

// The phone's realtime database: values that others change while the player looks on. One path is
// observed at a time. All callbacks come on the main thread.
class RealtimeDatabase {
public:
    // An empty address means the application's own database.
    static void setDatabaseURL(const std::string& url);

    // Calls back whether it worked or not; isSignedIn() tells. Who is signed in stays so. After
    // some seconds without an answer it says so, and calls back again if that comes later.
    static void signInWithCustomToken(const std::string& token,
                                      std::function<void(bool isAnswered)> done);
    static bool isSignedIn();
    // Empty for accounts without an address.
    static std::string getCurrentUserEmail();
    static void signOut();

    static std::string createPath(const std::string& space, const std::string& category,
                                  const std::string& room);
    // Calls back at once and after each change, with the whole value as JSON, until the observer
    // is removed.
    static void addObserver(const std::string& path,
                            std::function<void(const std::string&)> notify);
    static void removeObserver();
    static bool isObserving();

    // A new child of the observed path; the callbacks answer in order. Who has waited for some
    // seconds hears that it isn't posted, though a slow line may still bring it there.
    static void post(const std::string& json, std::function<void(bool isPosted)> done);
    // A member of the observed value; answers in the same order.
    static void postNumber(const std::string& key, int64_t value,
                           std::function<void(bool isPosted)> done);
    static void deleteMessage(const std::string& key);

    // Written there once this phone has lost its connection.
    static void setOnDisconnect(const std::string& path, const std::string& json);
    static void cancelOnDisconnect();
};
