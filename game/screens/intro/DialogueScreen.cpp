#include "game/screens/intro/DialogueScreen.h"

#include "framework/core/ServicesRegistry.h"
#include "framework/input/InputController.h"

namespace dawn {

void PhrasePanel::OnShow(const PhraseInfo& phrase) {
    if (!phrase.character) return;
    const bool isLeft = phrase.picturePosition == CharacterPosition::Left;
    leftPicture->Owner().SetActive(isLeft);
    rightPicture->Owner().SetActive(!isLeft);
    picture.image = (isLeft ? leftPicture : rightPicture).Get();
    picture.LoadImmediate(phrase.character->picture);
    nameText->SetText(phrase.character->name.Localize());
    nameText->color = phrase.character->nameColor;
    phraseText->SetText(phrase.text.Localize());
}

void PhrasePanel::Describe(Fields& fields) {
    fields.Add("leftPicture", leftPicture);
    fields.Add("nameText", nameText);
    fields.Add("phraseText", phraseText);
    fields.Add("rightPicture", rightPicture);
}

void DialogueScreen::OnShow(Dialogue& shown) {
    dialogue = &shown;
    chapter = phrase = 0;
    // Also while a tutorial keeps the player from everything else.
    if (auto* input = ServicesRegistry::Get<InputController>()) input->AddAllowed(&Owner());
    skipButton->Owner().SetActive(shown.skippable);
    skipButton->Clicks().Subscribe(showing, [this] { Hide(); });
    ShowPhrase();
}

void DialogueScreen::OnHide() {
    if (auto* input = ServicesRegistry::Get<InputController>()) input->RemoveAllowed(&Owner());
    phrases->Hide();
}

void DialogueScreen::OnPointerClick(PointerEvent&) {
    ++phrase;
    ShowPhrase();
}

void DialogueScreen::ShowPhrase() {
    const auto& chapters = dialogue->chapters;
    while (chapter < chapters.size() && phrase >= chapters[chapter].size()) ++chapter, phrase = 0;
    if (chapter >= chapters.size()) return Hide();
    const size_t most = dialogue->mode == DialogueMode::Longread ? static_cast<size_t>(longreadPhrases) : 1;
    const auto now = chapters[chapter].begin() + static_cast<ptrdiff_t>(phrase) + 1;
    phrases->ShowAll(std::vector<PhraseInfo>(now - static_cast<ptrdiff_t>(std::min(phrase + 1, most)), now));
    phraseSound.Play();
}

void DialogueScreen::Describe(Fields& fields) {
    fields.Add("phrases", phrases);
    fields.Add("skipButton", skipButton);
    fields.Add("phraseSound", phraseSound);
    fields.Add("longreadPhrases", longreadPhrases, AtLeast(1));
}

}  // namespace dawn
