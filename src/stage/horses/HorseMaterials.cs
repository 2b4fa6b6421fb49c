using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Materials, machines and pictures of the horses.</summary>
static class HorseMaterials
{
    /// <summary>What all horses share.</summary>
    public static void Register(Catalogue c)
    {
        c.Asset("Materials/Horses/Armour", () => new Material(Shader.Find(CharacterArmourMesh.ARMOUR_SHADER_NAME)!));
        c.Asset("Materials/Horses/Wings", () => new Material(Shader.Find("horse wings")!));
        c.Asset("Materials/Horses/Shadow", () => new Material(Shader.Find("horse shadow")!));
        c.Picture("Textures/HorseDirt", 128, 128, PaintDirt);
    }

    public static void Register(Catalogue c, Breed horse)
    {
        float legs = horse.Stature.Legs * horse.Stature.Size;
        c.Asset($"Materials/Horses/{horse.Asset}Skin", () =>
        {
            var skin = new Material(Shader.Find("horse")!);
            var head = horse.Stature.Fit(CommonBody.Head);      // where legs end and head begins, for the dirt
            skin.Set("_Parts", new Vector4(0.95f * legs, head.Y - 0.26f * horse.Stature.Size, head.Z - 0.29f * horse.Stature.Size, 0));
            if (Vector3.Dot(horse.Coat, V(0.3f, 0.6f, 0.1f)) < 0.45f) skin.Set("_Color3", Ink(Hex(0xD0B890)));       // on a dark coat mud is pale
            return skin;
        });
        c.Asset($"Materials/Horses/{horse.Asset}Hair", () => new Material(Shader.Find("horse hair")!));
        c.Asset($"Animations/Horses/{horse.Asset}Ride", () => HorseMachines.Ride(legs));
        c.Asset($"Animations/Horses/{horse.Asset}Menu", () => HorseMachines.Menu(legs));
        c.Asset($"Animations/Horses/{horse.Asset}Stable", () => HorseMachines.Stable(legs));
        foreach (var kind in Enum.GetValues<eArmourId.eEnhancement>())
            c.Picture(string.Format(CharacterArmourMesh.RESOURCE_TEXTURE_PATH, horse.Asset, $"{(int)kind + 1:00}"), ArmourPictures.Size, ArmourPictures.Size,
                canvas => ArmourPictures.Paint(canvas, horse, kind));
    }

    // Soft spots of all sizes that meet at the edges of the tile.
    static void PaintDirt(SKCanvas canvas)
    {
        canvas.Clear(SKColors.Black);
        using var paint = new SKPaint { IsAntialias = true };
        for (int i = 0; i < 46; i++)
        {
            float r = 4 + 15 * Hash(i) * Hash(i + 50), x = Hash(i + 100) * 128, y = Hash(i + 150) * 128;
            for (int dx = -128; dx <= 128; dx += 128)
                for (int dy = -128; dy <= 128; dy += 128)
                {
                    paint.Shader = SKShader.CreateRadialGradient(new(x + dx, y + dy), r,
                        [SKColors.White, SKColors.White.WithAlpha(150), SKColors.White.WithAlpha(0)], [0, 0.55f, 1], SKShaderTileMode.Clamp);
                    canvas.DrawCircle(x + dx, y + dy, r, paint);
                }
        }
    }
}
