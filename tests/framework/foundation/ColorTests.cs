using Engine;
using Vorel.Colors;

namespace Velmora.Tests.Framework.Foundation;

public sealed class ColorTests
{
    static readonly Color red = new(1, 0, 0);

    static void AssertNear(Color expected, Color actual)
    {
        Assert.Equal(expected.R, actual.R, 1e-5f);
        Assert.Equal(expected.G, actual.G, 1e-5f);
        Assert.Equal(expected.B, actual.B, 1e-5f);
        Assert.Equal(expected.A, actual.A, 1e-5f);
    }

    [Fact]
    public void Hue_saturation_and_lightness()
    {
        Assert.Equal(new HSLColor(0, 1, 0.5f), (HSLColor)red);
        AssertNear(new(0.2f, 0.6f, 0.9f, 0.3f), (HSLColor)new Color(0.2f, 0.6f, 0.9f, 0.3f));
        AssertNear(new(0.5f, 0, 0), red.Darken(0.5f));
        AssertNear(new(1, 0.5f, 0.5f), red.Lighten(0.5f));
        AssertNear(new(0.99f, 0.99f, 0.99f), new Color(1, 1, 1).ToLuminosity());
    }

    [Fact]
    public void Hues_mix_along_the_shorter_arc()
    {
        HSLColor a = new(350, 1, 0.5f), b = new(10, 1, 0.5f);
        Assert.Equal(0, HSLUtility.Average(a, b, 0.5f).H);
        Assert.Equal(0, HSLUtility.Average(b, a, 0.5f).H);
        Assert.Equal(0, MathF.Sin(HSLUtility.Average([a, b]).H * MathF.PI / 180), 1e-4f);
        Assert.Equal(new Color(1, 1, 1), HSLUtility.AverageColor([]));
    }

    [Fact]
    public void Colors_are_parsed_from_text()
    {
        AssertNear(new(1, 128 / 255f, 0), "FF8000".FromHex());
        Assert.Equal(("00000C", "FF7F00"), (new Color(0, 0, 0.05f).ToHex(), new Color(1, 0.5f, 0).ToHex()));
        Assert.Equal(new Color(1, 0.5f, 0.25f, 0), default(Color).Parse("RGBA(1.000, 0.500, 0.250, 0)"));
        Assert.Equal(new Color(1, 1, 1), red.Parse("RGBA(1, 2, 3)"));
        Color own = new(0.1f, 0.25f, 1 / 3f, 0.5f);
        Assert.Equal(own, red.Parse(own.ToString()));
    }

    [Fact]
    public void A_ramp_never_samples_its_end()
    {
        using var game = Headless.Start();
        var ramp = DataAsset.Make<ColorRampResource>();
        Assert.Null(ramp.Texture);
        ramp.Gradient = new Gradient((0, new(0, 0, 0)), (1, new(1, 1, 1)));
        (ramp.Width, ramp.Height) = (4, 2);
        byte[] row = [0, 64, 128, 191];
        Assert.Equal([.. row, .. row], ramp.Texture!.Pixels.Select(it => it.R));
        ramp.Width = 8;
        Assert.Equal(8, ramp.Texture!.Width);
    }

    [Fact]
    public void A_ramp_on_an_object_follows_its_settings_until_it_is_disabled()
    {
        using var game = Headless.Start();
        var renderer = new Node("Mist").Add<MeshRenderer>();
        renderer.SharedMaterial = new Material(Shader.Find("unlit")!);
        var ramp = renderer.Node.Add<DynamicColorRamp>();
        ramp._texturePropertyName = "_MainTex";
        ramp.UpdateMaterial();
        renderer.Material.Tint = new(1, 1, 1, 0.5f);                // as a fade does
        ramp._resource = DataAsset.Make<ColorRampResource>();
        ramp._resource.Gradient = new Gradient((0, red), (1, red));
        ramp.UpdateMaterial();
        Assert.Same(ramp.Texture, renderer.SharedMaterial!.Texture);
        ramp.Enabled = false;
        Assert.Null(renderer.SharedMaterial!.Texture);
    }
}
