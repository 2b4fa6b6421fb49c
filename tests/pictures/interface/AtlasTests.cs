using Engine;
using Vorel.Sprites;

namespace Velmora.Tests.Pictures;

public class AtlasTests
{
    /// For example the lanterns that await a horse after its ride.
    [Fact]
    public void A_sprite_that_appears_during_a_scene_is_painted()
    {
        using var game = Headless.Start(options => options.Stage = StageModule.Of(typeof(Velmora.Stage.Ui).Assembly, includeFirst: false));
        Assert.NotNull(Velmora.Stage.Ui.Sprite(new("Playing"), "Picture", "Home").MeshRenderer.Mesh);
    }

    /// Sprites that fill their cell on purpose: plain shapes, pieces that join others, and heads that peek out of the leaves.
    static bool FillsItsCell(string path, string name) => name is "Round" or "Pill" or "Line" or "Field" or "Fringe"
        || name.StartsWith("Flat", StringComparison.Ordinal) || name.StartsWith("Key", StringComparison.Ordinal) || name.StartsWith("Bar", StringComparison.Ordinal)
        || path.StartsWith("Atlases/LoadingGuests/", StringComparison.Ordinal);

    /// A shadow that ends in a straight line is visible on any bright background.
    [Fact]
    public void No_sprite_is_cut_off_at_the_edge_of_its_cell()
    {
        const int visibleAlpha = 7;                                                                              // of 255
        using var game = Headless.Start(options => options.Stage = StageModule.Of(typeof(Velmora.Stage.Ui).Assembly, includeFirst: false));
        List<string> cut = [];
        int count = 0;
        foreach (string path in AssetRegistry.Current.Paths.Where(path => path.StartsWith("Atlases/", StringComparison.Ordinal)).ToArray())
        {
            if (!AssetRegistry.Current.FactoriesOf(path).Any(maker => maker.Type == typeof(Node))
                || Resources.Load<VorelSpriteAtlasData>(path) is not { } atlas) continue;
            for (int i = 0; i < atlas.SpriteCount; i++)
            {
                count++;
                string name = atlas.Sprites[i];
                if (FillsItsCell(path, name)) continue;
                var it = atlas.GetSpriteDataByIndex(i)!;
                var page = Resources.LoadRequired<Texture>(it.Material!)!;
                int left = ToPixel(it.Uvs![0].X, page.Width), right = ToPixel(it.Uvs![1].X, page.Width) - 1, low = ToPixel(it.Uvs![0].Y, page.Height),
                    high = ToPixel(it.Uvs![2].Y, page.Height) - 1;
                int max = 0;
                for (int x = left; x <= right; x++) max = Math.Max(max, Math.Max(Alpha(x, low), Alpha(x, high)));
                for (int y = low; y <= high; y++) max = Math.Max(max, Math.Max(Alpha(left, y), Alpha(right, y)));
                if (max > visibleAlpha) cut.Add($"{path} {name}: {max}");

                int Alpha(int x, int y) => page.Pixels[y * page.Width + x].A;
            }
        }
        Assert.Empty(cut);
        Assert.True(count > 300);

        static int ToPixel(float ratio, int size) => (int)MathF.Round(ratio * size);
    }
}
