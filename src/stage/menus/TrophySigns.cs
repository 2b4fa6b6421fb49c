using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>The picture on a medal tells what counts, for those who cannot read.</summary>
sealed class TrophySigns : Component
{
    public const string Frame = "Sign_";
    const string Other = "trophy";

    // By the last, else the first word of a trophy's name that is known here.
    static readonly Dictionary<string, (string sign, float angle)> signs = new()
    {
        ["HOPS"] = ("arrow", 90), ["LEAP"] = ("arrow", 90), ["SLIDE"] = ("arrow", -90), ["SIDE"] = ("arrow", 0),
        ["EMBERS"] = ("ember", 0), ["PETALS"] = ("petal", 0), ["SUPER"] = ("flower", 0), ["HEARTS"] = ("heart", 0),
        ["MAGIC"] = ("star", 0), ["BURST"] = ("CHARGE", 0), ["VISIT"] = ("tree", 0), ["FRIENDS"] = ("horse", 0),
        ["RIDE"] = ("play", 0), ["RIDES"] = ("play", 0), ["CAREFUL"] = ("shield", 0),
    };

    public static IEnumerable<string> All => signs.Values.Select(it => it.sign).Append(Other).Distinct();

    [Stored] public TrophyBannerBase m_Banner = null!;
    [Stored] public VorelSprite m_Sign = null!;

    protected override void OnFirstFrame()
    {
        if (m_Banner.Trophy is not { } trophy) return;
        string[] words = trophy.Id.Split('_');
        if (!signs.TryGetValue(words[^1], out var found) && !signs.TryGetValue(words[0], out found)) found = (Other, 0);
        m_Sign.SwitchSprite(Frame + found.sign);
        m_Sign.Node.LocalAngles = V(0, 0, found.angle);
        // cut off at the list's edges, like the medal
        if (m_Sign.MeshRenderer is not { } renderer || m_Banner.m_TierIcon.MeshRenderer is not { SharedMaterial: { } medal }) return;
        renderer.Material.Shader = medal.Shader;
        foreach (string edge in (ReadOnlySpan<string>)[ExtendedScrollableView.SHADER_PROPERTY_TOP, ExtendedScrollableView.SHADER_PROPERTY_BOTTOM])
            if (medal.Has(edge)) renderer.Material.Set(edge, medal.Number(edge));
    }
}
