/*
 * Asks a Java helper for the phone's location and passes what it reports to one listener. Requests
 * go out through ask() and request(), which count a call without an answer as false or a failure.
 * Reports come in through the native functions at the end, which post them to the main thread,
 * where tellManager() looks up the manager and report() calls the listener. The manager must exist
 * by then, or the report is dropped.
 */
#include "framework/platform/GeoLocationManager.h"

#include "engine/JavaClass.h"
#include "framework/core/ResultCode.h"
#include "framework/platform/MainThread.h"
#include "jni/jp_co_wenara_lusset_lib_LTGeoLocationHeloper.h"

namespace lussetBase::Device::Location {

namespace {

const engine::JavaClass g_location(JAVA_PACKAGE "LTGeoLocationHeloper");

bool ask(const char* method) {
    return g_location.call<bool>(method).value_or(false);
}

int32_t request(const char* method) {
    return ask(method) ? LT_SUCCESS : LT_FAILURE;
}

}  // namespace

GeoLocationManager* GeoLocationManager::m_pSelf = nullptr;

int32_t GeoLocationManager::initialize() {
    if (m_pSelf) {
        // A repeated call keeps the present object, with its listener and last place, and doesn't
        // ask Java again.
        return LT_SUCCESS;
    }
    m_pSelf = new GeoLocationManager;
    return request("initialize");
}

int32_t GeoLocationManager::dispose() {
    delete m_pSelf;
    m_pSelf = nullptr;
    return LT_SUCCESS;
}

bool GeoLocationManager::isAvailable() const {
    return ask("isAvailable");
}

int32_t GeoLocationManager::getStatus() const {
    if (!isAvailable()) {
        return LT_FAILURE;
    }
    // Both must be usable for 1; satellites without network, or network without satellites, give
    // 2.
    return ask("isGpsUsable") && ask("isNetUsable") ? 1 : 2;
}

int32_t GeoLocationManager::start() {
    // Ends a run that may still be going before a new one begins. Its result is ignored, so
    // stopping when nothing runs doesn't make start() fail.
    stop();
    return request("start");
}

int32_t GeoLocationManager::stop() {
    return request("stop");
}

int32_t GeoLocationManager::pause() {
    return request("pause");
}

void GeoLocationManager::report(const tagLOCATION_INFO_T& location) {
    // Copied before m_last is overwritten, so the listener can compare the two. On the first
    // report the previous place is all zeros. Both pointers are good just during the call.
    const tagLOCATION_INFO_T previous = m_last;
    m_last = location;
    if (listener) {
        listener->locationEvent(LOCATION_CHANGED, &location, &previous);
    }
}

void GeoLocationManager::report(LOCATION_EVENT event) {
    if (listener) {
        listener->locationEvent(event, nullptr, nullptr);
    }
}

}  // namespace lussetBase::Device::Location

using namespace lussetBase::Device::Location;

namespace {

void tellManager(std::function<void(GeoLocationManager&)> call) {
    postToMainThread([call = std::move(call)] {
        // Checked when the task runs, not when it is posted, since dispose() may have come in
        // between.
        if (GeoLocationManager::m_pSelf) {
            call(*GeoLocationManager::m_pSelf);
        }
    });
}

}  // namespace

void Java_jp_co_wenara_lusset_lib_LTGeoLocationHeloper_lockationChangedKallBacqk(JNIEnv*, jclass,
                                                                                 jdouble latitude,
                                                                                 jdouble longitude,
                                                                                 jfloat accuracy) {
    tellManager([=](GeoLocationManager& manager) {
        manager.report({latitude, longitude, accuracy});
    });
}

void Java_jp_co_wenara_lusset_lib_LTGeoLocationHeloper_providerDisabledKallBacqk(JNIEnv*, jclass) {
    tellManager([](GeoLocationManager& manager) {
        // Losing one provider while another still works is not worth a report; the listener hears
        // of it when nothing is left.
        if (!manager.isAvailable()) {
            manager.report(LOCATION_UNAVAILABLE);
        }
    });
}

void Java_jp_co_wenara_lusset_lib_LTGeoLocationHeloper_providerEnabledKallBacqk(JNIEnv*, jclass) {
    tellManager([](GeoLocationManager& manager) {
        if (manager.isAvailable()) {
            manager.report(LOCATION_STATUS_CHANGED);
        }
    });
}

void Java_jp_co_wenara_lusset_lib_LTGeoLocationHeloper_statusChangedKallBacqk(JNIEnv*, jclass) {
    tellManager([](GeoLocationManager& manager) { manager.report(LOCATION_STATUS_CHANGED); });
}
