#pragma once

#include "engine/canvas/Graphic.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/UIElement.h"

namespace dawn {

// A second of joy over whatever is open, with a few words on what the player has done. It can be heard, goes by itself
// or with the next tap, and keeps nothing from being tapped.
void ShowTriumph(std::string words);

class TriumphView : public UIElement<std::string> {
public:
    Handle<Label> text;
    AudioClipPlayback sound;
    float seconds = 1.8f;

    void Describe(Fields& fields) override;

protected:
    void OnShow(const std::string& words) override;
};

}  // namespace dawn
