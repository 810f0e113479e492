/*
 * Declares subtitle blocks, the parsers for two formats, and the widgets that show them. A parser
 * is both reader and queue: LoadText only turns text into blocks, while LoadFromString keeps them
 * for GetForTime to use up. The displayer owns a VTTParser and makes a new one for each load.
 */
#pragma once
#include "engine/content/Content.h"
#include "engine/widgets/Widget.h"

// What is said in a film, as text over its pictures
namespace Tamboro::Family::Video {
struct VTTSubtitleBlock {
    double Length = 0, From = 0, To = 0;                   // seconds
    std::string Text;
    VTTSubtitleBlock(double from, double to, std::string text) : Length(to - from), From(from), To(to), Text(std::move(text)) {}
    static const std::shared_ptr<VTTSubtitleBlock>& Blank();            // nothing is said now
};
// Index is the number written in the text, not the place in the list.
struct SRTSubtitleBlock {
    int Index = 0;
    double Length = 0, From = 0, To = 0;
    std::string Text;
    SRTSubtitleBlock(int index, double from, double to, std::string text) : Index(index), Length(to - from), From(from), To(to), Text(std::move(text)) {}
    static const std::shared_ptr<SRTSubtitleBlock>& Blank();
};

// Blocks in the order of the text; those that time has passed go
template<class TBlock> class SubtitleParser {
public:
    using AnyBlock = std::shared_ptr<TBlock>;
    // Virtual, since parsers are classes derived from this one and may be deleted through it.
    virtual ~SubtitleParser() = default;
    // Const and without effect on the queue, so a text can be read while another is playing.
    virtual std::vector<AnyBlock> LoadText(const std::string& text) const = 0;
    std::vector<AnyBlock> LoadTextAsset(const TextAsset& asset) const { return LoadText(asset.text); }
    // Replaces the whole queue, including blocks not shown yet.
    void LoadFromString(const std::string& text) { subtitles = LoadText(text); }
    void LoadFromTextAsset(const TextAsset& asset) { LoadFromString(asset.text); }
    void LoadFromResoucesPath(const std::string& path);
    // Changes the queue, so two users of one parser would take blocks from each other. Blank and
    // none differ: after Blank more will come.
    AnyBlock GetForTime(double time);                      // none after the last one
protected:
    std::vector<AnyBlock> subtitles;
};
class VTTParser : public SubtitleParser<VTTSubtitleBlock> {
public:
    std::vector<AnyBlock> LoadText(const std::string& text) const override;
};
class SRTParser : public SubtitleParser<SRTSubtitleBlock> {
public:
    std::vector<AnyBlock> LoadText(const std::string& text) const override;
};

class SubtitleDisplayer : public Component {
    DESCRIBED(SubtitleDisplayer)
public:
    void LoadFromString(const std::string& vttFileContent);
    void LoadFromResoucesPath(const std::string& resourceFileName);
    // Does nothing until a text has been loaded and the text field is set.
    void UpdateForTime(double elapsed);
    void Created() override;
private:
    Ref<TextWidget> textField;
    std::unique_ptr<VTTParser> parser;
    // The block last put into the text field, Blank included; it stays set when the subtitles end.
    std::shared_ptr<VTTSubtitleBlock> currentSubtitle;
};
// The box behind the text is as large as what it says
class SubtitlesBackgroundBox : public Component {
    DESCRIBED(SubtitlesBackgroundBox)
public:
    void Created() override;
    void Frame() override;
private:
    void Resize();
    Ref<TextWidget> textbox;
    Ref<WidgetRect> rectTransform;
    Ref<ScreenLayer> canvas;
    Ref<ImageWidget> image;
    float fontSizeRatio = 1, horizontalPadding = 10, verticalPadding = 10;
    // What the box was last measured for.
    std::string textLastFrame;
    // In the text's own units, before padding; the layout's width replaces it in Created.
    float initialWidth = 550;
};
}
