using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Materials, machines and pictures of the horses.</summary>
static class HorseMaterials
{
    const int MudSize = 256;
    const float Slope = 0.014f;                      // of the picture, between two looks at it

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
            skin.Set("_Smear", new Vector4(horse.Stature.Fit(CommonBody.Head + V(0.11f, -0.045f, 0.27f) * horse.Head),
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

    // Tan, or light clay on a coat that hides it, be it only from eyes that see red as brown. Never dark: one shall want to brush it, not pity the horse.
    static Vector3 Earth(Vector3 coat) => Hex(0xA9825A) is var tan && Vector3.Distance(tan, coat) > 0.4f ? tan : Hex(0xD9BC94);

    // Splashes: each a thick heart with fingers that end in drops. Their light adds up, so near ones melt together. Green is the same a little lower:
    // so one look tells how thick the mud is and how it slopes.
    static void PaintMud(SKCanvas canvas)
    {
        canvas.Clear(SKColors.Black);
        using var paint = new SKPaint { IsAntialias = true, BlendMode = SKBlendMode.Plus };
        for (int i = 0; i < 8; i++)
        {
            float x = (i % 3 + 0.2f + 0.6f * Hash(i + 100)) * MudSize / 3, y = (i / 3 + 0.2f + 0.6f * Hash(i + 150)) * MudSize / 3, r = 20 + 20 * Hash(i);
            Drop(x, y, r * 1.6f, 0.9f);
            for (int k = 0; k < 7; k++)
            {
                var (sin, cos) = MathF.SinCos(k * 0.9f + i + 0.5f * Hash(i * 5 + k));
                float far = r * (0.8f + 0.3f * Hash(i * 7 + k)), drop = r * (0.12f + 0.16f * Hash(i * 11 + k));
                Drop(x + sin * far, y - cos * far, r * 0.4f, 0.4f);
                Drop(x + sin * (far + 2.6f * drop), y - cos * (far + 2.6f * drop), drop * 1.4f, 0.6f);
            }
        }

        void Drop(float x, float y, float r, float light)
        {
            Spot(0xFF0000, x, y, r, light);
            Spot(0x00FF00, x, y + Slope * MudSize, r, light);
        }

        void Spot(int ink, float x, float y, float r, float light)
        {
            for (int dx = -MudSize; dx <= MudSize; dx += MudSize)
                for (int dy = -MudSize; dy <= MudSize; dy += MudSize)
                {
                    paint.Shader = SKShader.CreateRadialGradient(new(x + dx, y + dy), r,
                        [Brush.Ink(ink, light), Brush.Ink(ink, light * 0.6f), Brush.Ink(ink, 0)],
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
