namespace Vorel.VorelNetwork.Textures
{
    /// <summary>Resizes a texture: blends the nearest pixel and a bicubic sample, half each.</summary>
    static class Bicubic
    {
        public static Texture Resize(Texture texture, Vector2 size)
        {
            ArgumentNullException.ThrowIfNull(texture);
            int width = (int)size.X, height = (int)size.Y;
            var result = new Texture(width, height);
            Color32[] source = texture.Pixels, target = result.Pixels;
            for (int j = 0; j < height; j++)
            {
                var (downWeight, upWeight, down, up) = Taps(size.Y * (j / (float)height));
                for (int i = 0; i < width; i++)
                {
                    var (leftWeight, rightWeight, left, right) = Taps(size.X * (i / (float)width));
                    Vector4 smooth = downWeight * (leftWeight * At(left, down) + rightWeight * At(right, down))
                        + upWeight * (leftWeight * At(left, up) + rightWeight * At(right, up));
                    var nearest = source[(int)(i / (float)width * texture.Width) + texture.Width * (int)(j / (float)height * texture.Height)];
                    var blended = Vector4.Lerp(new Vector4(nearest.R, nearest.G, nearest.B, nearest.A) / 255, smooth, 0.5f);
                    target[i + width * j] = new Color(blended.X, blended.Y, blended.Z, blended.W);
                }
            }
            result.MarkDirty();
            return result;

            Vector4 At(float x, float y)
            {
                var color = texture.Sample(x / size.X, y / size.Y);
                return new(color.R, color.G, color.B, color.A);
            }
        }

        // Covers four neighbors with two samples: returns their weights and positions.
        static (float weightBefore, float weightAfter, float positionBefore, float positionAfter) Taps(float position)
        {
            float center = MathF.Floor(position - 0.5f) + 0.5f, t = position - center, t2 = t * t, t3 = t2 * t;
            float w0 = t2 - (t + t3) / 2, w1 = 1.5f * t3 - 2.5f * t2 + 1, w3 = (t3 - t2) / 2, w2 = 1 - w0 - w1 - w3;
            return (w0 + w1, w2 + w3, center - 1 + w1 / (w0 + w1), center + 1 + w3 / (w2 + w3));
        }
    }
}

namespace Vorel.VorelNetwork.Hub.Button.Textures
{
    public interface ITexture2DProcessor
    {
        Texture Process(Texture texture);
    }

    public class BicubicTexture2DProcessor : ITexture2DProcessor
    {
        public Vector2 Size { get; set; }
        public virtual Texture Process(Texture texture) => SampleBicubic(texture, Size);
        public static Texture SampleBicubic(Texture texture, Vector2 size) => VorelNetwork.Textures.Bicubic.Resize(texture, size);
    }
}

namespace Vorel.CrossPromo.Textures
{
    public interface ITexture2DProcessor
    {
        Texture Process(Texture texture);
    }

    public class BicubicTexture2DProcessor : VorelNetwork.Hub.Button.Textures.BicubicTexture2DProcessor, ITexture2DProcessor;
}
