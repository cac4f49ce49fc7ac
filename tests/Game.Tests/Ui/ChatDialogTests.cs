/*
 * Checks how a screen's character is loaded, speaks through her dialog box and falls silent.
 * Dialog rows go into tables in memory and layouts into the screen store; then UITalking is
 * opened, and its container fetches the character with InitSpine and starts the greeting with
 * OnOpened. Loading takes frames, so the tests wait for the InitSpine callback before they go on.
 */
using Zorv.Engine.Testing;
using Zorv.Game.Tests.Data;

namespace Zorv.Game.Tests.Ui;

public sealed class UITalking : UIBase
{
    /// <summary>
    /// Filled from the layout's node of the same name, so the layouts below must call their box
    /// talker.
    /// </summary>
    [Bind] public SpineChatDialogContainer talker = null!;
}

[Collection(World.Collection)]
public sealed class ChatDialogTests : ScreenTest
{
    /// <summary>A character that says the first line when she is met, and the others later.</summary>
    private static void Give(TablesInMemory tables, long milliseconds, params string[] lines)
    {
        // The first line gets the Enter condition and the later ones Idle, with groups numbered
        // from 1. Two lines thus give group 1 for the greeting and group 2 for a touch. The rows
        // must be in place before the three loads that read them.
        tables.WithConstants().With("Character", new { Id = 5L, SpineResourceName = "portrait" })
            .With("CharacterDialog", [.. lines.Select((text, i) => (object)new
        {
            CharacterId = 5L, DialogCategory = DialogCategory.UILobby, DialogCondition = i == 0 ? DialogCondition.Enter
            : DialogCondition.Idle,
            GroupId = i + 1L, DialogType = DialogType.Talk, LocalizeKR = text, Duration = milliseconds,
        })]);
        tables.Load<ConstData>();
        tables.Load<CharacterData>();
        tables.Load<CharacterDialogData>();
    }

    [Fact]
    public void A_screens_character_is_fetched_once_and_speaks_when_it_opens()
    {
        using var tables = new TablesInMemory();
        Give(tables, 500, "안녕하세요", "어서 오세요");
        Screens.Add("portrait", "ui", "node portrait\n  + PortraitSpineCharacter\n");
        Screens.Add("ui/UITalking", "ui", """
            screen UITalking
              box talker:SpineChatDialogContainer  fill CharacterId=5
                box ChatDialog:ChatDialog  fill
                  box DialogBoxes[0]:DialogBox  size=400x200
                    label Text
            """);
        var talker = Open<UITalking>().talker;
        var answers = 0;
        talker.InitSpine(() => answers++);
        // The second request comes while the first is still under way. Both callers must be
        // answered, yet a single character may exist afterwards.
        talker.InitSpine(() => answers++);
        Assert.True(World.Until(() => answers == 2, 2));
        var character = Assert.Single(talker.GetComponentsInChildren<SpineCharacter>(includeInactive: true));
        talker.OnOpened();
        var box = talker.ChatDialog!.DialogBoxes[0];
        Assert.Equal((true, "안녕하세요"), (box.SceneObject.ActiveInHierarchy, box.Text.Text));
        // Touches wait until she has spoken.
        character.BodyTouch();
        Assert.Equal("안녕하세요", box.Text.Text);
        // The greeting lasts 500 milliseconds. Once it is over the box is hidden, and the same
        // touch that was ignored before now brings the Idle line.
        Assert.True(World.Until(() => !talker.ChatDialog.IsPlaying, 3));
        Assert.False(box.SceneObject.ActiveSelf);
        character.BodyTouch();
        Assert.Equal("어서 오세요", box.Text.Text);

        talker.ClearSpineCharacter();
        // No layout has this name, so the loading fails; the callback must still come, or a caller
        // waiting for it would hang.
        talker.AssetReference = "missing";
        answers = 0;
        talker.InitSpine(() => answers++);
        Assert.True(World.Until(() => answers == 1, 2));
    }

    [Fact]
    public void A_whole_figure_ends_her_gesture_after_the_last_word()
    {
        using var tables = new TablesInMemory();
        tables.WithConstants().With("Character", new { Id = 5L }).With("CharacterDialog", new
        {
            CharacterId = 5L,
            DialogCategory = DialogCategory.UILobby,
            DialogCondition = DialogCondition.Enter,
            GroupId = 1L,
            DialogType = DialogType.Talk,
            LocalizeKR = "안녕",
            Duration = 100L,
            AnimationName = "Wave",
        });
        tables.Load<ConstData>();
        tables.Load<CharacterData>();
        tables.Load<CharacterDialogData>();
        var node = new SceneObject("she");
        // The node stays off until skeleton data and clip pool are both set, and is switched on
        // afterwards.
        node.SetActive(false);
        node.AddComponent<SkeletonPlayer>().Data = new()
        {
            Name = "She",
            Bones = [new() { Name = "root" }],
            Clips = [new() { Name = "Dummy" }, new() { Name = "Idle", Duration = 2 }, new() { Name = "Wave", Duration = 2 }],
        };
        var she = node.AddComponent<SpineCharacter>();
        she.ClipPool = new() { IdleClipPool = [new() { ClipName = "Idle", Loop = true }], Clips = [new() { ClipName = "Wave" }] };
        node.SetActive(true);
        Screens.Add("ui/UITalking", "ui", """
            screen UITalking
              box talker:SpineChatDialogContainer  fill
                box ChatDialog:ChatDialog  fill
                  box DialogBoxes[0]:DialogBox  size=400x200
                    label Text
            """);
        var dialog = Open<UITalking>().talker.ChatDialog!;
        dialog.Init(DialogCategory.UILobby, 5, DialogCondition.Enter, she);
        dialog.StartDialog();
        // The words last 100 milliseconds but the Wave clip two seconds. After ninety frames the
        // dialog is still playing, because it waits for the gesture and not just for the text.
        World.Frames(90);
        Assert.Equal((true, "Wave"), (dialog.IsPlaying, she.GetCurrentMainClipName()));
        Assert.True(World.Until(() => !dialog.IsPlaying, 2));
        World.Frames(1);
        Assert.Equal("Idle", she.GetCurrentMainClipName());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void No_balloon_comes_before_she_is_seen_but_it_comes(bool isViewDrawn)
    {
        using var tables = new TablesInMemory();
        // Five seconds of speech keep the balloon up through the waits below, so a hidden box
        // means that it has not come yet.
        Give(tables, 5000, "안녕하세요");
        Screens.Add("portrait", "ui", "node portrait\n  + PortraitSpineCharacter\n  + UIViewRenderQueueOrder\n");
        Screens.Add("ui/UITalking", "ui", """
            screen UITalking
              box talker:SpineChatDialogContainer  fill CharacterId=5 SpineRenderOrder=view
                plain view  hidden fill
                box ChatDialog:ChatDialog  fill
                  box DialogBoxes[0]:DialogBox  size=400x200
                    label Text
            """);
        var talker = Open<UITalking>().talker;
        var isThere = false;
        talker.InitSpine(() => isThere = true);
        Assert.True(World.Until(() => isThere, 2));
        talker.OnOpened();
        World.Frames(10);
        var box = talker.ChatDialog!.DialogBoxes[0].SceneObject;
        // The container's view is still hidden, so the balloon holds back although the dialog was
        // started.
        Assert.False(box.ActiveSelf);
        talker.SpineRenderOrder!.SceneObject.SetActive(isViewDrawn);
        // With the view drawn the balloon must come within three frames. If it stays hidden, the
        // wait has to end by itself within sixty, so the words are not lost.
        World.Frames(isViewDrawn ? 3 : 60);
        Assert.True(box.ActiveSelf);

        // Whatever opens beneath her view gives it a new place, and she follows within the same picture.
        var order = Scenes.FindAll<UIViewRenderQueueOrder>().Single();
        var beneath = new SceneObject("beneath", Manager.screenRoot.Transform) { Layer = box.Layer };
        // The low depth puts this panel beneath the others. Switching it on at even i and off at
        // odd i changes the drawing order on every frame, and the character's place is checked
        // after a single frame each time. The case without a view skips the loop.
        beneath.AddComponent<Panel>().Depth = -100;
        new SceneObject("ground", beneath.Transform) { Layer = box.Layer }.AddComponent<Plain>();
        for (var i = 0; isViewDrawn && i < 6; i++)
        {
            beneath.SetActive(i % 2 == 0);
            World.Frames(1);
            Assert.True(order.IsInPlace);
        }
    }

    [Fact]
    public void The_balloon_goes_with_its_last_word()
    {
        using var tables = new TablesInMemory();
        Give(tables, 300, "안녕하세요");
        Screens.Add("portrait", "ui", "node portrait\n  + PortraitSpineCharacter\n");
        Screens.Add("ui/UITalking", "ui", """
            screen UITalking
              box talker:SpineChatDialogContainer  fill CharacterId=5
                box ChatDialog:ChatDialog  fill
                  box DialogBoxes[0]:DialogBox  size=400x200
                    box ImageTween  fill
                      + TweenAlpha  Duration=0.3
                      box TextTween  fill
                        + TweenAlpha  Duration=0.3
                        label Text
            """);
        var talker = Open<UITalking>().talker;
        var isThere = false;
        talker.InitSpine(() => isThere = true);
        Assert.True(World.Until(() => isThere, 2));
        talker.OnOpened();
        var box = talker.ChatDialog!.DialogBoxes[0];
        // A tween that no longer runs forward is fading out. The image is checked in the same
        // frame as the text, so both must turn back together; the box itself goes off after the
        // fade of 0.3 seconds.
        Assert.True(World.Until(() => !box.TextTween!.IsForward, 2));
        Assert.False(box.ImageTween!.IsForward);
        Assert.True(World.Until(() => !box.SceneObject.ActiveSelf, 2));
    }

    [Fact]
    public void Whoever_is_asked_for_last_appears()
    {
        using var tables = new TablesInMemory();
        tables.WithConstants().With("Character", new { Id = 5L, SpineResourceName = "first" },
            new { Id = 6L, SpineResourceName = "second" }).Load<CharacterData>();
        foreach (var name in new[] { "first", "second" })
            Screens.Add(name, "ui", $"node {name}\n  + PortraitSpineCharacter\n");
        Screens.Add("ui/UITalking", "ui", "screen UITalking\n  box talker:SpineChatDialogContainer  fill CharacterId=5\n");
        var (talker, answers) = (Open<UITalking>().talker, 0);
        talker.InitSpine(() => answers++);
        // Character 5 is dropped while her loading is under way, and 6 is asked for at once. The
        // first caller is still answered, which makes two answers.
        talker.ClearSpineCharacter();
        talker.CharacterId = 6;
        talker.InitSpine(() => answers++);
        Assert.True(World.Until(() => answers == 2, 2));
        // Five more frames leave time for a late first character to turn up beside the second.
        World.Frames(5);
        Assert.Equal("second", Assert.Single(talker.GetComponentsInChildren<SpineCharacter>(includeInactive: true)).Name);
        talker.ClearSpineCharacter();
        talker.InitSpine(() => answers++);
        // Cleared straight after the request, with nothing asked for in its place: the third
        // answer comes, but no character may be left behind.
        talker.ClearSpineCharacter();
        Assert.True(World.Until(() => answers == 3, 2));
        Assert.Null(talker.SpineCharacter);
    }
}
