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

    /// <summary>Her touch area is an object of its own: some screens switch it off. Buttons lie above it.</summary>
    public static void Portrait(Output output, string address, bool likesPats) => output.Text(address, "ui", $"""
        node {Name(address)}  layer=UI
          + SkeletonPlayer  Data={address}_Data
          + PortraitSpineCharacter  ClipPool={address}_Clips
          + UIViewRenderQueueOrder
          box Body:SpineCharacterBodyTouch  at=0,420 size=460x820 depth=-90
            + TouchArea  IsScenery
        {(likesPats ? Head(address) : "")}
        """, address + "_Data", address + "_Clips");

    /// <summary>Held and drawn aside, her head follows the finger.</summary>
    private static string Head(string address) => $"""
            box Head:SpineDragIK  at=0,220 size=330x300 depth=-89 IngClip={address}_Patted EndClip={address}_PattedEnd Bone=HeadHandle MinLocalPos=-26,-16,0 MaxLocalPos=26,12,0 FollowDragSpeed01=0.12 FollowReleaseSpeed01=0.16
              + SpineCharacterBodyTouch
              + TouchArea  IsScenery
          node HeadHandle
            + SkeletonHandle  BoneName=head

        """;

    /// <summary>An effect's z axis is its direction; one that rises from the ground is turned upwards within its object.</summary>
    public static void Effect(Output output, string address, bool isUpward) => output.Text(address, "ui", $"""
        node {Name(address)}
          node Emitters{(isUpward ? "  angles=-90,0,0" : "")}
            + ParticleEffect  Data={address}_Data

        """, address + "_Data");

    private static string Name(string address) => address[(address.LastIndexOf('/') + 1)..];
}
