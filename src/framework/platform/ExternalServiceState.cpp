/*
 * Reads and writes named on/off switches that a Java model holds. Both directions go through
 * withContext(), which fetches the activity's context first, because the Java methods take it as
 * their last argument.
 */
#include "framework/platform/ExternalServiceState.h"

#include "engine/JavaClass.h"

namespace {

constexpr const char* kContext = "android/content/Context";

const engine::JavaClass g_model("jp/co/wenara/util/config/ExternalServiceStateModel");
const engine::JavaClass g_activity("jp/co/wenara/engine/GameActivity");

template <class Call>
auto withContext(const Call& call) {
    const auto context = g_activity.getObject("getContext", kContext);
    // Without a context the call still goes out with a null object; the class name travels along
    // so that the argument keeps its Java type.
    return call(engine::JavaObject{context ? context->object() : nullptr, kContext});
}

}  // namespace

bool ExternalServiceState::getState(const char* name) {
    return withContext([&](engine::JavaObject context) {
               return g_model.call<bool>("getState", name, context);
           })
        .value_or(true);
}

void ExternalServiceState::setState(const char* name, bool isOn) {
    withContext(
        [&](engine::JavaObject context) { return g_model.call("setState", name, isOn, context); });
}

void ExternalServiceState::setStateWithAppConfig(bool hasSocialKit, bool hasAttribution) {
    // Both switches are written either way, so false turns one off that was on before.
    setState("enable_facebook", hasSocialKit);
    setState("enable_mat", hasAttribution);
}

void ExternalServiceState::enableStatesBeforeInitialize() {
    // These six names differ from the two in setStateWithAppConfig(), so neither method overwrites
    // the other's switches.
    for (const char* name : {"enable_mat_on_create", "enable_mat_on_resume",
                             "enable_mat_did_become_active", "enable_mat_did_finish_launching",
                             "enable_facebook_on_resume", "enable_facebook_did_become_active"}) {
        enableState(name);
    }
}
