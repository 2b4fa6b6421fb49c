using Engine;
using Vorel.Sprites;
using Vorel.Sprites.AtlasBuilder;

namespace Velmora.Tests.Framework.Content;

public class AtlasBuilderTests
{
    [Fact]
    public void Sprites_are_sorted_by_the_numbers_in_their_names()
    {
        VorelSpriteAtlasBuilderTextureListContainer all = new();
        foreach (string path in (string[])["Art/frame10.png", "Art/frame2.png", "Art/frame1.png"]) all.Add(path);
        all.AddTextureInfo(new());
        all.SortByName();
        Assert.Equal([null, "frame1", "frame2", "frame10"], all.TextureInfos.Select(info => info.Name));
        List<AtlasBuilderResolution> sizes = [new() { Scale = 0.5f }, new() { Scale = 2 }, new() { Scale = -1 }];
        sizes.Sort();
        Assert.Equal([2, 1, 0.5f], sizes.Select(size => size.Scale));
    }

    [Fact]
    public void Old_settings_are_migrated_once_and_copies_are_independent()
    {
        using var game = Headless.Start();
        var builder = new Node("Builder").Add<VorelSpriteAtlasBuilder>();
        builder.ScaleFactor = 3;
        builder.UseDicing = true;
        builder.BeforeStore();
        builder.ScaleFactor = 4;
        builder.BeforeStore();
        var copy = builder.Settings.Copy();
        builder.Settings.DiscardColor = default;
        Assert.Equal((3, true, new Color32(255, 0, 255)), (copy.ScaleFactor, copy.UseDicing, copy.DiscardColor));
    }

    [Fact]
    public void A_stored_table_with_missing_values_is_refused()
    {
        DictionaryStringSpriteData table = new() { _keys = ["a", "b"], _values = [new()] };
        var error = Assert.Throws<InvalidOperationException>(table.AfterLoad);
        Assert.StartsWith("There are 2 keys and 1 values", error.Message);
        Assert.Empty(table.VorelSpriteDictionaryData);
    }
}
