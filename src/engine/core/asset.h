// Something loaded by its address: a template, picture, font, sound, material, configuration.
//
// Assets are shared: whoever uses one holds a std::shared_ptr, and it goes when the last user lets go and the
// cache is asked to forget what nobody uses. Its name is its address without folder and ending; it is stable
// and may serve as a stored key. Classes whose files lie together, told apart by what the files say, name the
// class that stands for them all: `using AssetKind = DataAsset;`
#pragma once

#include <string>

#include "engine/core/fields.h"

class Asset : public Record {
public:
    const std::string& name() const { return name_; }
    const std::string& address() const { return address_; }

private:
    friend class AssetLibrary;
    std::string name_, address_;
};
