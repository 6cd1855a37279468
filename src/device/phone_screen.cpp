#include "device/phone_screen.h"

#include "device/ad_mediation.h"
#include "device/device.h"
#include "engine/asset_library.h"
#include "engine/engine.h"
#include "engine/phone.h"
#include "engine/template.h"

static Ref<PhoneScreen> screen;

void PhoneScreen::update() {
    const bool hasSomething = Device::dialog() || AdMediation::onScreen() || AdMediation::isBannerVisible();
    if (!screen && hasSomething) {
        if (const auto made = AssetLibrary::load<Template>("PhoneScreen"))
            screen = made->instantiate().get<PhoneScreen>();
    }
    if (screen) screen->show();
}

bool PhoneScreen::coversGame() { return screen && AdMediation::onScreen() && Engine::isPaused(); }

void PhoneScreen::whenCreated() {
    BannerButton->clicked += [](PressButton&) { AdMediation::clickBanner(); };
    AdVisit->clicked += [](PressButton&) { AdMediation::click(); };
    AdClose->clicked += [](PressButton&) { AdMediation::close(); };
    for (const Ref<PressButton>& choice : Choices) choice->clicked += {this, &PhoneScreen::choose};
}

void PhoneScreen::choose(PressButton& choice) {
    for (std::size_t i = 0; i < Choices.size(); ++i) {
        if (Choices[i] == &choice && Device::dialog()) return Device::choose(Device::dialog()->choices.at(i));
    }
}

// A script says "buy", a button "Buy".
static std::string labelFor(std::string choice) {
    if (!choice.empty() && choice[0] >= 'a' && choice[0] <= 'z') choice[0] = char(choice[0] - 'a' + 'A');
    return choice;
}

void PhoneScreen::show() {
    Banner->object().active(AdMediation::isBannerVisible());
    Banner->color(AdMediation::bannerColor());
    const float pixelsPerUnit = rect().screenRect().height / rect().size().y;
    Banner->rect().anchoredPosition(
        {0, Banner->rect().size().y / 2 + float(Phone::insets().bottom) / pixelsPerUnit});

    const DeviceDialog* dialog = Device::dialog();
    Dialog->object().active(dialog);
    if (dialog) {
        DialogTitle->text(dialog->title);
        DialogText->text(dialog->text);
        for (std::size_t i = 0; i < Choices.size(); ++i) {
            const bool isOffered = i < dialog->choices.size();
            Choices[i]->object().active(isOffered);
            if (isOffered) Choices[i]->object().getBelow<TextBox>()->text(labelFor(dialog->choices[i]));
        }
    }

    const AdOnScreen* ad = AdMediation::onScreen();
    Ad->object().active(ad && ad->length > 0);
    if (!ad || ad->length <= 0) return;
    const bool isOver = ad->secondsLeft <= 0;
    const bool givesReward = ad->kind == AdKind::Rewarded;
    AdTitle->text(ad->facts.network);
    AdProgress->fill(float(1 - ad->secondsLeft / ad->length));
    AdTime->text(isOver ? (givesReward ? "Your reward is waiting" : "Thank you")
                        : (givesReward ? "Reward in " : "Ends in ") +
                              std::to_string(int(std::ceil(ad->secondsLeft))));
    AdClose->object().active(isOver || givesReward);
}
