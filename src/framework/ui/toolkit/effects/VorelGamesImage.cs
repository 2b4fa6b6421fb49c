namespace Vorel.UI.Branding;

/// Shows the maker's picture in the maker's own builds.
public class VorelGamesImage : Component
{
    [Stored] public VUIImage? _image;
    [Stored] public Texture? _texture;

    protected override void OnCreated()
    {
        if (Utilities.BuildInfo.IsVorelGames && _image != null) _image.SetTexture(_texture);
    }
}
