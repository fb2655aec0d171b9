/*
 * Calls the static Java callbacks of the sign-in and of the account link, and checks what reaches
 * the C++ listeners. The calls only leave their results behind; the listener hears them when the
 * phone runs a frame. So each test calls, runs a frame, then compares.
 */
#include <gmock/gmock.h>

#include "engine/JavaClass.h"
#include "framework/platform/SignInListeners.h"
#include "tests/kit/TestPhone.h"

namespace {

using TextMap = std::map<std::string, std::string>;

const engine::JavaClass g_configure("jp/co/wenara/util/config/AppConfigure");

struct BackupScreen : SnsMobileDataMigrationListener, WeakTarget {
    std::string heard;
    void onCallBack(const char* code, int operation, const char* token,
                    const char* account) override {
        heard = std::string(code) + "," + std::to_string(operation) + "," + token + "," + account;
    }
};

TEST(AppConfigureTest, bringsSignInResultsToTheScreenThatWaits) {
    Phone& phone = testPhone();
    {
        // The inner block ends the screen's life while one result is still on its way.
        BackupScreen screen;
        SnsMobileDataMigration::listener = &screen;
        // The emoji takes two UTF-16 units in Java, and has to come back as the same UTF-8 text.
        g_configure.call("callbackSnsAuthnication", "200", "1", "token", "船長 😀");
        EXPECT_EQ(screen.heard, "");
        phone.frame();
        EXPECT_EQ(screen.heard, "200,1,token,船長 😀");
        // An operation that is no number arrives as 0.
        g_configure.call("callbackSnsAuthnication", "500", "abc", "", "");
        phone.frame();
        EXPECT_EQ(screen.heard, "500,0,,");
        // No frame runs before the screen goes, so this result finds no listener. The frame below
        // must get over that.
        g_configure.call("callbackSnsAuthnication", "200", "1", "late", "");
    }
    phone.frame();
    EXPECT_FALSE(SnsMobileDataMigration::listener);
}

struct LinkScreen : DeepLinkEventListener, WeakTarget {
    TextMap heard;
    void onCallBack(const TextMap& parameters) override { heard = parameters; }
};

// Builds a Java HashMap. The text "null" stands for a Java null, which a std::string cannot hold.
jobject makeMap(JNIEnv* env, const TextMap& texts) {
    const jclass type = env->FindClass("java/util/HashMap");
    const jobject map = env->NewObject(type, env->GetMethodID(type, "<init>", "()V"));
    const jmethodID put =
        env->GetMethodID(type, "put", "(Ljava/lang/Object;Ljava/lang/Object;)Ljava/lang/Object;");
    for (const auto& [key, value] : texts) {
        const jstring javaValue = value == "null" ? nullptr : toJavaText(env, value);
        env->CallObjectMethod(map, put, toJavaText(env, key), javaValue);
        clearJavaException(env);
    }
    return map;
}

TEST(AppConfigureTest, handsTheAccountLinkOverAsTexts) {
    Phone& phone = testPhone();
    LinkScreen screen;
    MTIDLinkResultChecker::listener = &screen;
    JNIEnv* const env = engine::JniHelper::environment();
    const engine::java::LocalFrame frame(env);
    const jobject map = makeMap(env, {{"code", "a&b"}, {"state", "null"}});
    // JNI looks a method up by its declared parameter types, hence Map here and not HashMap.
    g_configure.call("callbackMTIDLink", engine::JavaObject{map, "java/util/Map"});
    phone.frame();
    // A null value arrives as an empty text, and its key is kept.
    EXPECT_EQ(screen.heard, (TextMap{{"code", "a&b"}, {"state", ""}}));
}

}  // namespace
