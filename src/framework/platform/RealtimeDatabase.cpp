/*
 * Forwards database calls to a Java helper and brings its answers to the main thread, where they
 * find their callbacks in g_calls. A sign-in has one callback, posts have a queue that is answered
 * from the front, and observers are numbered so that late notifications can be told apart.
 * Sign-ins and posts are each timed by a PhoneQuestion, so silence from the phone ends as a
 * failure.
 */
#include "framework/platform/RealtimeDatabase.h"

#include <atomic>
#include <deque>
#include <utility>

#include "engine/JavaClass.h"
#include "framework/platform/MainThread.h"
#include "framework/platform/PhoneQuestion.h"
#include "jni/jp_co_wenara_util_realtimedatabase_RealtimeDatabaseHelper.h"

namespace {

const engine::JavaClass g_database("jp/co/wenara/util/realtimedatabase/RealtimeDatabaseHelper");

// For the main thread only, as is everything here: the phone's threads hand over what they have.
struct {
    // Replaced by each new sign-in and emptied by an answer.
    std::function<void(bool)> signedIn;
    std::function<void(const std::string&)> notify;
    // Rises with each observer; what was on its way for an earlier one is dropped.
    std::atomic<int> observer = 0;
    bool isObserving = false;
    // Oldest first. Java's answers carry no key, so matching them to posts relies on their coming
    // in the order of the posts.
    std::deque<std::function<void(bool)>> posted;
} g_calls;

void initialize() {
    // The static lets this happen once, at the first use; a failed call isn't repeated.
    static const bool isDone = g_database.call("initialize");
    static_cast<void>(isDone);
}

void endSignIn(bool isAnswered);

PhoneQuestion& signInQuestion() {
    static const auto question = PhoneQuestion::create([] { endSignIn(false); });
    return *question;
}

void endSignIn(bool isAnswered) {
    // Before the callback, which may start another sign-in and with it a new wait.
    signInQuestion().end();
    // Kept after a failure, since a slow line may still bring the answer.
    if (const auto done =
            isAnswered ? std::exchange(g_calls.signedIn, nullptr) : g_calls.signedIn) {
        done(isAnswered);
    }
}

using Posted = std::function<void(bool isPosted)>;

// Who has given up keeps his place in the row: a slow line may still bring the answer, which must
// not count for the next post.
Posted withPatience(Posted done) {
    // Shared by the timeout and the real answer: whichever comes first empties it, so the caller
    // is told once.
    const auto waiting = std::make_shared<Posted>(std::move(done));
    const Posted answer = [waiting](bool isPosted) {
        if (const Posted told = std::exchange(*waiting, nullptr)) {
            told(isPosted);
        }
    };
    const auto question = PhoneQuestion::create([answer] { answer(false); });
    question->begin();
    // This callback stays in the queue and holds a reference to the question, so that a real
    // answer can still stop the clock.
    return [answer, question](bool isPosted) {
        question->end();
        answer(isPosted);
    };
}

// Each answer uses up one entry, even one whose caller has given up. If A timed out and B still
// waits, A's late answer removes A's silent entry, and B is next in the row.
void answerPost(bool isPosted) {
    if (!g_calls.posted.empty()) {
        // Taken out of the queue before the call, since the callback may post again.
        const Posted answer = std::move(g_calls.posted.front());
        g_calls.posted.pop_front();
        answer(isPosted);
    }
}

// The phone may refuse the call itself.
template <class... Arguments>
void send(Posted done, const char* method, const Arguments&... arguments) {
    const Posted answer = withPatience(std::move(done));
    g_calls.posted.push_back(answer);
    if (!g_database.call(method, arguments...)) {
        // No answer will come for a refused call, so its entry must go, or it would swallow the
        // answer to a later post. The caller hears of the failure after post() has returned, not
        // from within it.
        g_calls.posted.pop_back();
        postToMainThread([answer] { answer(false); });
    }
}

}  // namespace

void RealtimeDatabase::setDatabaseURL(const std::string& url) {
    initialize();
    g_database.call("setDatabaseURL", url);
}

void RealtimeDatabase::signInWithCustomToken(const std::string& token,
                                             std::function<void(bool)> done) {
    initialize();
    g_calls.signedIn = std::move(done);
    signInQuestion().begin();
    // In both cases no callback from Java is to be expected, so the answer is posted here. It is
    // true even after a refusal: it means answered, not signed in.
    if (isSignedIn() || !g_database.call("signInWithCustomToken", token)) {
        postToMainThread([] { endSignIn(true); });
    }
}

bool RealtimeDatabase::isSignedIn() {
    // No value from Java counts as signed out.
    return g_database.call<bool>("isSignedIn").value_or(false);
}

std::string RealtimeDatabase::getCurrentUserEmail() {
    return g_database.call<std::string>("getCurrentUserEmail").value_or("");
}

void RealtimeDatabase::signOut() {
    if (isSignedIn()) {
        g_database.call("signOut");
    }
}

std::string RealtimeDatabase::createPath(const std::string& space, const std::string& category,
                                         const std::string& room) {
    constexpr size_t kLongest = 255;
    // Cut to 255 bytes from the front, so the room loses its end first; two long names that differ
    // only there get the same path.
    return (space + "/" + category + "/" + room).substr(0, kLongest);
}

void RealtimeDatabase::addObserver(const std::string& path,
                                   std::function<void(const std::string&)> notify) {
    initialize();
    if (g_calls.isObserving) {
        removeObserver();
    }
    // Raised before Java is called, so that a notification arriving at once already carries the
    // new number.
    ++g_calls.observer;
    g_calls.notify = std::move(notify);
    g_calls.isObserving = g_database.call("addObserver", path);
}

void RealtimeDatabase::removeObserver() {
    // The number stays as it is; a notification still on its way finds no callback and is dropped.
    g_calls.notify = nullptr;
    g_calls.isObserving = false;
    g_database.call("removeObserver");
}

bool RealtimeDatabase::isObserving() {
    return g_calls.isObserving;
}

void RealtimeDatabase::post(const std::string& json, std::function<void(bool isPosted)> done) {
    send(std::move(done), "post", json);
}

void RealtimeDatabase::postNumber(const std::string& key, int64_t value,
                                  std::function<void(bool isPosted)> done) {
    send(std::move(done), "postNumber", key, value);
}

void RealtimeDatabase::deleteMessage(const std::string& key) {
    g_database.call("deleteMessage", key);
}

void RealtimeDatabase::setOnDisconnect(const std::string& path, const std::string& json) {
    g_database.call("setOnDisconnect", path, json);
}

void RealtimeDatabase::cancelOnDisconnect() {
    g_database.call("cancelOnDisconnect");
}

void Java_jp_co_wenara_util_realtimedatabase_RealtimeDatabaseHelper_nativeCallbackFinishSignIn(
    JNIEnv*, jclass) {
    postToMainThread([] { endSignIn(true); });
}

void Java_jp_co_wenara_util_realtimedatabase_RealtimeDatabaseHelper_nativeCallbackNotify(
    JNIEnv* env, jclass, jstring json) {
    // Text and number are taken on the calling thread, as the jstring is valid only during this
    // call. If observer 3 was current here and 4 is when the work runs, the value is dropped.
    postToMainThread([json = fromJavaText(env, json), observer = g_calls.observer.load()] {
        if (observer == g_calls.observer && g_calls.notify) {
            g_calls.notify(json);
        }
    });
}

void Java_jp_co_wenara_util_realtimedatabase_RealtimeDatabaseHelper_nativeCallbackFinishPost(
    JNIEnv*, jclass, jboolean isPosted) {
    postToMainThread([isPosted] { answerPost(isPosted == JNI_TRUE); });
}

// deleteMessage() takes no callback, so nobody waits for this.
void Java_jp_co_wenara_util_realtimedatabase_RealtimeDatabaseHelper_nativeCallbackFinishDeleteMessage(
    JNIEnv*, jclass, jboolean) {}

void Java_jp_co_wenara_util_realtimedatabase_RealtimeDatabaseHelper_nativeCallbackChangeOnlineStatus(
    JNIEnv*, jclass, jboolean) {}
