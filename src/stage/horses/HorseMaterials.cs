using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Materials, state machines and textures of the horses.</summary>
static class HorseMaterials
{
    const int MudSize = 256;
    const float SlopeSampleOffset = 0.014f;          // of the texture's size, between the two height samples

    /// <summary>Registers what all horses share.</summary>
    public static void Register(AssetRegistry registry)
    {
        registry.AddAsset("Materials/Horses/Armour", () => new Material(Shader.Find(CharacterArmourMesh.ARMOUR_SHADER_NAME)!));
        registry.AddAsset("Materials/Horses/Wings", () => new Material(Shader.Find("horse wings")!));
        registry.AddAsset("Materials/Horses/Shadow", () => new Material(Shader.Find("horse shadow")!));
        registry.AddAsset("Shapes/Horses/Shadow", HorseShadow.MakeMesh);
        registry.AddTexture("Textures/HorseDirt", 128, 128, PaintDirt);
        registry.AddTexture("Textures/HorseMud", MudSize, MudSize, PaintMud);
    }

    public static void Register(AssetRegistry registry, Breed horse)
    {
        float legScale = horse.Stature.LegLength * horse.Stature.Size;
        registry.AddAsset($"Materials/Horses/{horse.Asset}Skin", () =>
        {
            var skin = new Material(Shader.Find("horse")!);
            var head = horse.Stature.Deform(BaseSkeleton.HeadPosition);  // dirt needs to know where legs end and the head begins
            skin.Set("_DirtZones", new Vector4(0.95f * legScale, head.Y - 0.26f * horse.Stature.Size, head.Z - 0.29f * horse.Stature.Size, 0));
            skin.Set("_CheekSmear", new Vector4(horse.Stature.Deform(BaseSkeleton.HeadPosition + V(0.11f, -0.045f, 0.27f) * horse.HeadSize),
                0.085f * horse.Stature.Size));
            skin.Set("_Color3", ToColor(DirtColor(horse.CoatColor)));
            var mud = Resources.LoadRequired<Texture>("Textures/HorseMud")!;
            mud.Repeats = true;
            skin.Set("_MudTex", mud);
            return skin;
        });
        registry.AddAsset($"Materials/Horses/{horse.Asset}Hair", () => new Material(Shader.Find("horse hair")!));
        registry.AddAsset($"Animations/Horses/{horse.Asset}Ride", () => HorseStateMachines.Ride(legScale));
        registry.AddAsset($"Animations/Horses/{horse.Asset}Menu", () => HorseStateMachines.Menu(legScale));
        registry.AddAsset($"Animations/Horses/{horse.Asset}Stable", () => HorseStateMachines.Stable(legScale));
        foreach (var kind in Enum.GetValues<eArmourId.eEnhancement>())
            registry.AddTexture(string.Format(CharacterArmourMesh.RESOURCE_TEXTURE_PATH, horse.Asset, $"{(int)kind + 1:00}"),
                ArmourTextures.Size, ArmourTextures.Size,
                canvas => ArmourTextures.Paint(canvas, horse, kind));
    }

    // Tan, or light clay on a coat that hides tan, even if only from color-blind eyes. Never dark: dirt should invite brushing, not pity.
    static Vector3 DirtColor(Vector3 coat) => Hex(0xA9825A) is var tan && Vector3.Distance(tan, coat) > 0.4f ? tan : Hex(0xD9BC94);

    // Splashes: each a thick center with fingers that end in drops. Blending is additive, so close ones merge. Green holds the same image slightly
    // lower, so one texture sample gives the mud's thickness and its slope.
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
                float distance = r * (0.8f + 0.3f * Hash(i * 7 + k)), drop = r * (0.12f + 0.16f * Hash(i * 11 + k));
                Drop(x + sin * distance, y - cos * distance, r * 0.4f, 0.4f);
                Drop(x + sin * (distance + 2.6f * drop), y - cos * (distance + 2.6f * drop), drop * 1.4f, 0.6f);
            }
        }

        void Drop(float x, float y, float r, float light)
        {
            Spot(0xFF0000, x, y, r, light);
            Spot(0x00FF00, x, y + SlopeSampleOffset * MudSize, r, light);
        }

        void Spot(int color, float x, float y, float r, float light)
        {
            for (int dx = -MudSize; dx <= MudSize; dx += MudSize)
                for (int dy = -MudSize; dy <= MudSize; dy += MudSize)
                {
                    paint.Shader = SKShader.CreateRadialGradient(new(x + dx, y + dy), r,
                        [Paints.FromRgb(color, light), Paints.FromRgb(color, light * 0.6f), Paints.FromRgb(color, 0)],
                        [0, 0.5f, 1], SKShaderTileMode.Clamp);
                    canvas.DrawCircle(x + dx, y + dy, r, paint);
                }
        }
    }

    // Soft spots of all sizes; the texture tiles without seams.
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
