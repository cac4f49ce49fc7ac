namespace Zorv.ContentBuilder;

/// <summary>Ready-made objects as templates: a figure with its movements, a portrait that lives, an effect that plays.</summary>
public static class Objects
{
    /// <summary>"Character/Ren_Original": voices are found by the name without its ending.</summary>
    public static void Figure(Output output, Character who)
    {
        string model = "Models/Figure_" + who.Id, controller = Animations.Controller(who.Word("weapon", "none"));
        output.Text($"Character/{who.Id}_Original", "ui", $"""
            node {who.Id}_Original
              + MeshRenderer  Mesh={model} Texture={model}_Texture
              + Animator  Controller={controller}

            """, model, model + "_Texture", controller);
    }

    public static void Portrait(Output output, string address) => output.Text(address, "ui", $"""
        node {Name(address)}  layer=UI
          + SkeletonPlayer  Data={address}_Data ClipName=Idle
          + PortraitSpineCharacter
          + UIViewRenderQueueOrder

        """, address + "_Data");

    /// <summary>An effect's z axis is its direction; one that rises from the ground is turned upwards within its object.</summary>
    public static void Effect(Output output, string address, bool isUpward) => output.Text(address, "ui", $"""
        node {Name(address)}
          node Emitters{(isUpward ? "  angles=-90,0,0" : "")}
            + ParticleEffect  Data={address}_Data

        """, address + "_Data");

    private static string Name(string address) => address[(address.LastIndexOf('/') + 1)..];
}
