#include "framework/assets/AddressablesHelper.h"

#include "engine/frame/Frame.h"

namespace dawn {

AddressablesHelper& AddressablesHelper::Get() { return Frame::Get().Own<AddressablesHelper>(); }

AddressablesHelper::Hold AddressablesHelper::Load(const std::string& key, LoadHandle (*start)(const std::string& key)) {
    std::weak_ptr<const LoadHandle>& load = loads[key];
    Hold hold = load.lock();
    const bool hasFailed = hold && hold->IsDone() && !hold->HasSucceeded();
    if (!hold || hasFailed) {
        hold = Hold(new LoadHandle(start(key)), [](const LoadHandle* handle) {
            handle->Release();
            delete handle;
        });
        load = hold;
    }
    preloaded.erase(key);
    return hold;
}

}  // namespace dawn
