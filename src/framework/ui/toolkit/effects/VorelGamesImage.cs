namespace Vorel.UI.Branding;

/// <summary>Shows the publisher's image in the publisher's own builds.</summary>
public class VorelGamesImage : Component
{
    [Stored] public VUIImage? _image;
    [Stored] public Texture? _texture;

    protected override void OnCreated()
    {
        if (Utilities.BuildInfo.IsVorelGames && _image != null) _image.SetTexture(_texture);
    }
}
