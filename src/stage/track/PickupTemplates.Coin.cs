using SkiaSharp;
using static Velmora.Stage.TrackParts;

namespace Velmora.Stage;

/// <summary>The coin with the horse's power.</summary>
sealed partial class PickupTemplates
{
    static void PaintCoin(SKCanvas canvas, string power)
    {
        const float center = 128, r = 127, unit = r * 0.05f;
        int color = ColorOf(power);
        RoundSprites.Coin(canvas, center, center, r, power, color);
        if (power != "MAGNET") return;
        // upside down, with colored ends: upright, a magnet reads as a letter
        using var face = Paints.RadialGradient(center, center - r * 0.3f, r * 1.1f, (0, Paints.FromRgb(Paints.Lighten(color, 0.45f))),
            (1, Paints.FromRgb(Paints.Lighten(color, -0.12f))));
        canvas.DrawCircle(center, center, r * 0.78f, face);
        canvas.RotateDegrees(180, center, center);
        Icons.Draw(canvas, power, center, center, r * 0.50f, 0xFFF0D0, 0xFFFFFF);
        using var tips = Paints.FillPaint(0xFFC83C);
        foreach (float x in (float[])[-8.2f, 2.4f]) canvas.DrawRect(center + x * unit, center - 8.6f * unit, 5.8f * unit, 4.8f * unit, tips);
    }

    /// <summary>The color of a power, on its coin and in its meter.</summary>
    public static int ColorOf(string power) => power switch
    {
        "SHIELD" => 0x4FA6F0, "CHARGE" => 0xFFA52E, "FIRE" => 0xF0503A, "FREEZE" => 0x62D0F0, "STARFALL" => 0x6A62D8,
        "PETAL_BURST" => 0xF070A8, "EMBER_BURST" => 0xFF7F2E, "MAGNET" => 0xD84A6A, "TRANSFORM" => 0x58BE6A, _ => 0xA98AF0
    };

    // A thick disc: both faces show the whole texture, and the edge shows its golden rim.
    static MeshBuilder CoinMesh()
    {
        var mesh = new MeshBuilder { Gloss = 0.8f };
        const int sides = 26;
        Vector3 white = Vector3.One;
        foreach (int side in (int[])[-1, 1])
        {
            mesh.Uv = new(0.5f, 0.5f);
            int center = mesh.AddVertex(V(0, 0, side * 0.095f), V(0, 0, side), white), first = mesh.Vertices.Count;
            for (int k = 0; k < sides; k++)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides);
                mesh.Uv = new(0.5f - side * sin * 0.49f, 0.5f + cos * 0.49f);
                mesh.AddVertex(V(sin, cos, side * 0.08f), Vector3.Normalize(V(sin * 0.3f, cos * 0.3f, side)), white);
            }
            for (int k = 0; k < sides; k++) mesh.AddTriangle(center, first + k, first + (k + 1) % sides);
        }
        mesh.Uv = new(0.5f, 0.97f);
        int edge = mesh.Vertices.Count;
        for (int k = 0; k < sides; k++)
        {
            var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides);
            foreach (int side in (int[])[-1, 1]) mesh.AddVertex(V(sin, cos, side * 0.08f), V(sin, cos, 0), white * 0.95f);
        }
        for (int k = 0; k < sides; k++)
        {
            int a = edge + k * 2, b = edge + (k + 1) % sides * 2;
            mesh.AddQuad(a, b, b + 1, a + 1);
        }
        return mesh;
    }

    static Node Coin()
    {
        var it = CreateItem<PowerupItem>(PowerupItemGenerator.POWERUP_ITEM_PATH);
        it.m_PathItemCollision = AddCollider(it.m_Item, new(0, CenterHeight + 0.1f, 0), hitBoxSize * 1.2f, it);
        Halo(it.m_Item, 0xFFCF5A, 1.35f, new(0, CenterHeight + 0.42f, 0), CenterHeight + 0.42f);
        var body = AddMesh(it.m_Item, "Body", "Shapes/Track/Coin", "Materials/Track/Coin");
        (body.Node.LocalPosition, body.Node.LocalScale) = (new(0, CenterHeight + 0.42f, 0), new(0.68f));
        it.m_RotationAnchor = body.Node;
        return it.Node;
    }
}
