// A value from the server that stays good for a while. All who ask during one fetch share it.
//
// Only the caller who began a fetch hears of its failure; everybody who waits is answered by the next fetch
// that succeeds. Lives behind a std::shared_ptr.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/base/clock.h"
#include "publisher/social/core/errors.h"

namespace VimbelSocial {

template <class T>
class GenericCachingSystem : public std::enable_shared_from_this<GenericCachingSystem<T>> {
public:
    using Data = std::shared_ptr<T>;
    using Response = Callback<const Data&>;
    using Fetch = Callback<Response, ErrorCallback>;

    GenericCachingSystem(Fetch dataRequestAction, int cachingIntervalSeconds, Data initValues = nullptr)
        : fetch_(std::move(dataRequestAction)),
          seconds_(cachingIntervalSeconds),
          data_(std::move(initValues)) {}

    void GetData(Response response, ErrorCallback onError) {
        if (isFresh()) return tell(response, Data(data_));
        if (!isFetching_) beginFetch(std::move(onError));
        waiting_.push_back(std::move(response));
    }

    // A fetch that is under way still stores its answer.
    void ClearCache() {
        data_ = nullptr;
        isFetching_ = false;
        waiting_.clear();
    }

private:
    // A clock that was set back says nothing of the age.
    bool isFresh() const {
        const double age = (Clock::utcNow() - storedAt_).totalSeconds();
        return data_ && age >= 0 && age <= seconds_;
    }

    // A fetch answers in a later frame, or throws.
    void beginFetch(ErrorCallback onError) {
        const auto self = this->shared_from_this();
        fetch_([self](const Data& data) { self->take(data); },
               [self, onError](const std::string& error) {
                   self->isFetching_ = false;
                   tell(onError, error);
               });
        isFetching_ = true;
    }

    void take(const Data& data) {
        data_ = data;
        storedAt_ = Clock::utcNow();
        isFetching_ = false;
        for (const Response& response : std::exchange(waiting_, {})) tell(response, data);
    }

    Fetch fetch_;
    int seconds_;
    Data data_;
    DateTime storedAt_ = Clock::utcNow();
    std::vector<Response> waiting_;
    bool isFetching_ = false;
};

}  // namespace VimbelSocial
