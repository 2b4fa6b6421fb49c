using VelMora.Extensions;

namespace Velmora.Stage;

/// <summary>Faces in round windows are filmed in one soft light, whatever hour and weather it is outside: a horse is known by its colour.</summary>
static class Studio
{
    /// <summary>An eye before the face of a horse that stands in this place. It films when it is asked.</summary>
    public static Camera Eye(Node place, Node horse, Vector3 beside, Color ground)
    {
        place.SetLayer(Layers.Named("Character"), below: true);
        var eye = new Node("Eye", place).Add<Camera>();
        Vector3 head = (horse.FindTransform("Bip001 Head")?.Position ?? place.Position + V(0, 1.9f, 0)) - place.Position + beside;
        eye.Node.LocalPosition = head + V(0.1f, 0.08f, -4.4f);
        eye.Node.LookAt(place.Position + head);
        (eye.FieldOfView, eye.Near, eye.Far, eye.Aspect) = (14.5f, 0.5f, 12, 1);
        eye.Mask = Layers.Mask("Character");
        (eye.Enabled, eye.Backdrop, eye.Background) = (false, Backdrop.Color, ground);
        return eye;
    }

    /// <summary>A picture that can be shown at once. To use what it has only been asked for, a software renderer would first finish the whole world.</summary>
    public static Texture Take(Camera eye, int size)
    {
        var film = eye.Target = new(size, size);
        Film(eye);
        var picture = new Texture(size, size);
        film.Pixels.CopyTo(picture.Pixels, 0);
        picture.Changed();
        eye.Target = null;
        EngineObject.Destroy(film);
        return picture;
    }

    public static void Film(Camera eye)
    {
        var outside = Surroundings.Now;
        Surroundings.Fog = false;
        Surroundings.Sun = V(-0.5f, 0.75f, -0.6f);
        Surroundings.Key = Ink(Hex(0xFFF4E0));
        Surroundings.Shade = Ink(Hex(0x8A7CC8) * 0.7f);
        Surroundings.SkyLight = Ink(Hex(0xA8D8F0) * 0.25f);
        Surroundings.Rim = Ink(Hex(0xFFE0A8) * 0.8f);
        Surroundings.Wet = Surroundings.Snow = 0;
        eye.Render();
        Surroundings.Now = outside;
    }
}
