using Engine;
using Vorel.Sprites;

namespace Velmora.Tests.Pictures;

public class AtlasTests
{
    /// The lanterns that wait for a horse after its ride, for one.
    [Fact]
    public void A_picture_that_comes_while_a_scene_plays_is_painted()
    {
        using var game = Headless.Start(options => options.Stage = StageModule.Of(typeof(Velmora.Stage.Ui).Assembly, starts: false));
        Assert.NotNull(Velmora.Stage.Ui.Picture(new("Playing"), "Picture", "Home").MeshRenderer.Mesh);
    }

    /// What fills its cell on purpose: faces that are one plain shape, pieces that others are put against, and heads that look out of the leaves.
    static bool FillsItsCell(string path, string name) => name is "Round" or "Pill" or "Line" or "Field" or "Fringe"
        || name.StartsWith("Flat", StringComparison.Ordinal) || name.StartsWith("Key", StringComparison.Ordinal) || name.StartsWith("Bar", StringComparison.Ordinal)
        || path.StartsWith("Atlases/LoadingGuests/", StringComparison.Ordinal);

    /// A shadow that ends in a straight line is seen on every bright ground.
    [Fact]
    public void No_picture_is_cut_off_at_the_edge_of_its_cell()
    {
        const int seen = 7;                                                                                      // of 255
        using var game = Headless.Start(options => options.Stage = StageModule.Of(typeof(Velmora.Stage.Ui).Assembly, starts: false));
        List<string> cut = [];
        int count = 0;
        foreach (string path in Catalogue.Current.Paths.Where(path => path.StartsWith("Atlases/", StringComparison.Ordinal)).ToArray())
        {
            if (!Catalogue.Current.MakersOf(path).Any(maker => maker.Kind == typeof(Node)) || Resources.Load<VorelSpriteAtlasData>(path) is not { } atlas) continue;
            for (int i = 0; i < atlas.SpriteCount; i++)
            {
                count++;
                string name = atlas.Sprites[i];
                if (FillsItsCell(path, name)) continue;
                var it = atlas.GetSpriteDataByIndex(i)!;
                var page = Resources.Need<Texture>(it.Material!)!;
                int left = At(it.Uvs![0].X, page.Width), right = At(it.Uvs![1].X, page.Width) - 1, low = At(it.Uvs![0].Y, page.Height), high = At(it.Uvs![2].Y, page.Height) - 1;
                int most = 0;
                for (int x = left; x <= right; x++) most = Math.Max(most, Math.Max(Alpha(x, low), Alpha(x, high)));
                for (int y = low; y <= high; y++) most = Math.Max(most, Math.Max(Alpha(left, y), Alpha(right, y)));
                if (most > seen) cut.Add($"{path} {name}: {most}");

                int Alpha(int x, int y) => page.Pixels[y * page.Width + x].A;
            }
        }
        Assert.Empty(cut);
        Assert.True(count > 300);

        static int At(float part, int whole) => (int)MathF.Round(part * whole);
    }
}
