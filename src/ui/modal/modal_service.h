// Which screens and popups are open, for those who pause, refuse taps or close them.
//
//     if (ModalService::Instance().HasAnyModalUi()) return;
//     ModalService::Instance().CloseModal<ShopScreenView>();
//
// What is flagged as destroyed doesn't count any more.
#pragma once

#include <functional>
#include <optional>

#include "ecs/group.h"
#include "framework/helpers/singleton.h"
#include "ui/modal/modal_zunder_view.h"

class ModalService : public Singleton<ModalService> {
public:
    void Init(Contexts& contexts);

    bool HasAnyModalUi() const;
    GameEntity* GetTopModalEntity() const;

    // The first one whose view is a T.
    template <class T>
    GameEntity* GetModalEntity(std::optional<ModalCategory> category = {}) const {
        return find(category, [](IView* view) { return dynamic_cast<T*>(view) != nullptr; });
    }
    template <class T>
    GameEntity* GetScreenEntity() const {
        return GetModalEntity<T>(ModalCategory::Screen);
    }
    template <class T>
    GameEntity* GetPopupEntity() const {
        return GetModalEntity<T>(ModalCategory::Popup);
    }
    template <class T>
    bool HasModal(std::optional<ModalCategory> category = {}) const {
        return GetModalEntity<T>(category);
    }
    template <class T>
    bool HasScreen() const {
        return GetScreenEntity<T>();
    }
    template <class T>
    bool HasPopup() const {
        return GetPopupEntity<T>();
    }

    template <class T>
    void CloseModal() const {
        close(GetModalEntity<T>());
    }
    void CloseAllModals(ModalCategory category) const;
    void CloseAllScreens() const { CloseAllModals(ModalCategory::Screen); }
    void CloseAllPopups() const { CloseAllModals(ModalCategory::Popup); }

private:
    GameEntity* find(std::optional<ModalCategory> category, bool (*fits)(IView*)) const;
    static void close(GameEntity* entity);

    const Group<GameEntity>* modals_ = nullptr;
};
