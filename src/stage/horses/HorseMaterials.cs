using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Materials, machines and pictures of the horses.</summary>
static class HorseMaterials
{
    const int MudSize = 256;

    /// <summary>What all horses share.</summary>
    public static void Register(Catalogue c)
    {
        c.Asset("Materials/Horses/Armour", () => new Material(Shader.Find(CharacterArmourMesh.ARMOUR_SHADER_NAME)!));
        c.Asset("Materials/Horses/Wings", () => new Material(Shader.Find("horse wings")!));
        c.Asset("Materials/Horses/Shadow", () => new Material(Shader.Find("horse shadow")!));
        c.Picture("Textures/HorseDirt", 128, 128, PaintDirt);
        c.Picture("Textures/HorseMud", MudSize, MudSize, PaintMud);
    }

    public static void Register(Catalogue c, Breed horse)
    {
        float legs = horse.Stature.Legs * horse.Stature.Size;
        c.Asset($"Materials/Horses/{horse.Asset}Skin", () =>
        {
            var skin = new Material(Shader.Find("horse")!);
            var head = horse.Stature.Fit(CommonBody.Head);      // where legs end and head begins, for the dirt
            skin.Set("_Parts", new Vector4(0.95f * legs, head.Y - 0.26f * horse.Stature.Size, head.Z - 0.29f * horse.Stature.Size, 0));
            skin.Set("_Smear", new Vector4(horse.Stature.Fit(CommonBody.Head + V(0.05f, 0.03f, 0.18f + 0.19f * horse.Face.Long) * horse.Head),
                0.085f * horse.Stature.Size));
            skin.Set("_Color3", Ink(Earth(horse.Coat)));
            var mud = Resources.Need<Texture>("Textures/HorseMud")!;
            mud.Repeats = true;
            skin.Set("_MudTex", mud);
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

    // The first of three earths that shows on this coat.
    static Vector3 Earth(Vector3 coat)
    {
        Vector3[] earths = [Hex(0x8A6848), Hex(0x573C2C), Hex(0xC6A882)];
        return Array.Find(earths, earth => Vector3.Distance(earth, coat) > 0.36f) is var found && found != default ? found : earths[^1];
    }

    // Splashes: large ones with drops round them, some run down. Their light adds up, so near ones melt together.
    static void PaintMud(SKCanvas canvas)
    {
        canvas.Clear(SKColors.Black);
        using var paint = new SKPaint { IsAntialias = true, BlendMode = SKBlendMode.Plus };
        for (int i = 0; i < 17; i++)
        {
            float x = Hash(i + 100) * MudSize, y = Hash(i + 150) * MudSize, r = 16 + 30 * Hash(i) * Hash(i + 50);
            Drop(x, y, r, 0.85f);
            Drop(x + r * 0.6f, y + r * 0.3f, r * 0.7f, 0.6f);
            for (int k = 0; k < 7; k++)
            {
                var (sin, cos) = MathF.SinCos(k * 0.9f + i);
                float far = r * (1.1f + 0.9f * Hash(i * 7 + k));
                Drop(x + sin * far, y - cos * far, 3 + 7 * Hash(i * 11 + k), 0.95f);
            }
            if (i % 3 == 0)
                for (int k = 1; k < 6; k++) Drop(x + 4, y + r * 0.3f * k, r * 0.34f * (1 - k * 0.1f), 0.55f);
        }

        void Drop(float x, float y, float r, float light)
        {
            for (int dx = -MudSize; dx <= MudSize; dx += MudSize)
                for (int dy = -MudSize; dy <= MudSize; dy += MudSize)
                {
                    paint.Shader = SKShader.CreateRadialGradient(new(x + dx, y + dy), r,
                        [Brush.Ink(0xFFFFFF, light), Brush.Ink(0xFFFFFF, light * 0.6f), Brush.Ink(0xFFFFFF, 0)],
                        [0, 0.5f, 1], SKShaderTileMode.Clamp);
                    canvas.DrawCircle(x + dx, y + dy, r, paint);
                }
        }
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
