// Every text that the player reads, in the player's language.
//
//     title->text(Localization::LevelCompleteTitle());
//     lives->text(Localization::LifeAmount(toText(lives)));
//     name->text(Localization::find(skin.LocalizedName));       a key that somebody wrote into a setting
//
// The functions are written from content/texts/base.txt: one for each key above its "# ===", with one
// argument for each placeholder. A text that a language lacks is taken from the base table, which is the
// English one; a key that no table has is its own text. When the language changes, the App context's
// Localization is replaced.
#pragma once

#include "ecs/contexts.h"
#include "framework/helpers/singleton.h"
#include "framework/text/text_table.h"
#include "texts/localized_texts.h"

class Localization final : public LocalizedTexts {
public:
    Localization(std::shared_ptr<TextTable> base, std::shared_ptr<TextTable> language);

    std::string operator[](std::string_view key) const;
    std::vector<std::string> Keys() const;

    static std::string find(std::string_view key) { return text(key); }

private:
    const std::shared_ptr<TextTable> base_, language_;
};

class LocalizationService final : public Singleton<LocalizationService> {
public:
    LocalizationService();
    void Init(Contexts& contexts);  // in the language of the phone

    const std::string& Language() const { return language_; }  // until Init the phone's
    void Language(const std::string& name);
    const Localization* current() const { return localization_.get(); }

private:
    Contexts* contexts_ = nullptr;
    std::string language_;
    std::shared_ptr<Localization> localization_;
};

struct LanguageUtil {
    static std::vector<std::string> GetAvailableLanguages();
    static std::vector<std::string> GetImplementedLanguages();  // English comes last, told by the base table
};
