namespace Vorel.UI.Branding;

/// <summary>Shows the maker's picture in the maker's own builds.</summary>
public class VorelGamesImage : Component
{
    [Stored] public VUIImage? _image;
    [Stored] public Texture? _texture;

    protected override void OnCreated()
    {
        if (Utilities.BuildInfo.IsVorelGames && _image != null) _image.SetTexture(_texture);
    }
}
