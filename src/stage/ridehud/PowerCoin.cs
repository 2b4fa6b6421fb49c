using Vorel.Sprites;

namespace Velmora.Stage;

/// The ridden horse's coin in the middle of its meter. It fades with the meter's own pictures.
sealed class PowerCoin : Component
{
    const float Size = 66;

    MeshRenderer? coin;
    VorelSprite? plate;

    protected override void OnFirstFrame()
    {
        plate = Node.Find<VorelSprite>();
        var ride = Node.FindUp<PowerupUIController>() is { } meter && PlayerOf(meter) is { } rider ? rider.RideDefinition : null;
        string horse = Vorel.Extensions.EnumExtensions.EnumToAssetName((ride?.CharacterId ?? eCharacterId.LILY).Value);
        coin = new Node("Coin", Node) { LocalPosition = V(0, 0, -2), LocalScale = V(Size, Size, 1), Layer = Node.Layer }.Add<MeshRenderer>();
        (coin.Mesh, coin.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("sprite")!) { Name = "Coin" });
        coin.SharedMaterial.Set("_MainTex", Resources.Load<Texture>(string.Format(PowerupItemGenerator.POWER_UP_TEXTURE_PATH, horse)));
    }

    static PlayerContext? PlayerOf(PowerupUIController meter) => Node.Everywhere<PlayerContext>().FirstOrDefault(rider => rider.m_PowerupUI == meter);

    protected override void OnFrame()
    {
        if (coin == null || plate == null) return;
        var ink = coin.SharedMaterial!.Color("_Color");
        if (ink.A != plate.Alpha) coin.SharedMaterial.Set("_Color", ink with { A = plate.Alpha });
    }
}
