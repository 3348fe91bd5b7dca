/*
 * Looks into juce's software renderer for the image, offset, clip and colour it is painting with,
 * and gives nothing for other kinds of context.
 */
#include "widgets/curve/PaintTarget.h"

// The framework keeps this to itself; nothing else of ours reaches behind its public face.
struct Renderer : juce::LowLevelGraphicsSoftwareRenderer
{
    // Naming the protected member through the derived struct is what makes it reachable.
    static auto& stateOf (juce::LowLevelGraphicsSoftwareRenderer& context)   { return *(context.*(&Renderer::stack)); }
};

std::optional<PaintTarget> PaintTarget::of (juce::Graphics& g)
{
    auto* context = dynamic_cast<juce::LowLevelGraphicsSoftwareRenderer*> (&g.getInternalContext());
    if (context == nullptr || context->isClipEmpty())
        return {};
    const auto& state = Renderer::stateOf (*context);
    using Rectangles = std::remove_reference_t<decltype (state)>::RectangleListRegionType;
    const auto* region = dynamic_cast<const Rectangles*> (state.clip.get());
    // The result can carry only a whole-pixel offset and no layer opacity, so a scaled, rotated or
    // half-clear state is refused.
    if (region == nullptr || ! state.transform.isOnlyTranslated || state.transparencyLayerAlpha < 1.0f)
        return {};
    return PaintTarget { state.image, state.transform.offset, region->clip, state.fillType.colour };
}
