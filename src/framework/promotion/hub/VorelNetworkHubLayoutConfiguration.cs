using Vorel.Advertising;

namespace Vorel.VorelNetwork.Hub.Configurations;

/// <summary>Maps types of ads to the hub layouts that support them.</summary>
public sealed class VorelNetworkHubLayoutConfiguration
{
    public enum eLayout { VideoPopup, ImagePopup, LargeIcons }

    public sealed record Layout(eLayout Name, string[] Sections);
    public sealed record TargetedLocation(string Location, List<eLayout> SupportedLayouts);

    static readonly List<eLayout> m_HubButtonLayouts = [eLayout.LargeIcons], m_LocationTriggerStaticLayouts = [eLayout.ImagePopup],
        m_LocationTriggerVideoLayouts = [eLayout.VideoPopup];
    static readonly List<TargetedLocation> m_TargetedLocations = [];
    readonly Layout[] m_Layouts = [new(eLayout.VideoPopup, ["VideoPopupTrigger"]), new(eLayout.ImagePopup, ["ImagePopup"]),
        new(eLayout.LargeIcons, ["LargeIcons"])];

    static List<eLayout> LayoutsFor(AdConfig.AdType type) => type switch
    {
        AdConfig.AdType.Interstitial => m_LocationTriggerStaticLayouts,
        AdConfig.AdType.HubButton => m_HubButtonLayouts,
        _ => m_LocationTriggerVideoLayouts,
    };

    public Layout GetRandomLayout(AdConfig.AdEntry adEntry, AdConfig.AdType adType)
    {
        var layouts = FilterByLocationTargetedLayout(adEntry, LayoutsFor(adType));
        return GetLayoutFromType(layouts.Count == 0 ? eLayout.VideoPopup : layouts[Rng.Range(0, layouts.Count)]);
    }

    public static List<eLayout> FilterByLocationTargetedLayout(AdConfig.AdEntry adEntry, List<eLayout> layouts) =>
        m_TargetedLocations.FindLast(it => it.Location == adEntry.Location)?.SupportedLayouts ?? layouts;

    public Layout GetLayoutFromType(eLayout type) => Array.Find(m_Layouts, it => it.Name == type)!;
    public static bool IsValidLayout(Layout layout, AdConfig.AdType adType) => LayoutsFor(adType).Contains(layout.Name);
}
