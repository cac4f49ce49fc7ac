/*
 * Checks two things that progress brings about in the client: a locked button that gives its
 * reason and plays its opening once, and rewards that go to the mailbox for want of room. Progress
 * is written into the server's books by Clear, before GoHome or later through AtServer, without
 * playing a stage. LookAround clears the lobby of notices so that a tap reaches its button, and
 * Watch counts animated frames, which tells an opening that was played from one that was not.
 */
using Zorv.Engine.Testing;

namespace Zorv.LocalServer.Tests;

/// <summary>What the client shows of what its player has reached.</summary>
[Collection(World.Collection)]
public sealed class ReachedRoadTests : PlayerAtHome
{
    /// <summary>
    /// OpensShop is the stage 1-3 that the lock's message names. First is the stage that gets
    /// swept, and Stone the item whose stack is filled to its limit.
    /// </summary>
    private const long First = 1011101, OpensShop = 1011103, Stone = 103;

    /// <summary>Counts the frames in which a button of the lobby falls open.</summary>
    private sealed class Watch : Behaviour
    {
        public int Seen { get; set; }

        protected override void Update()
        {
            // IsOpened has to be asked first, because Shop looks inside the lobby and can't be
            // found without it.
            if (UIManager.Instance.IsOpened<UILobby>() && Shop.GetComponent<ClipPlayer>()!.IsPlaying())
                Seen++;
        }
    }

    /// <summary>
    /// Inactive children are searched as well, so the button is found whatever state the lobby has
    /// it in.
    /// </summary>
    private static OpenConditionButtonController Shop =>
        The<UILobby>().GetComponentsInChildren<OpenConditionButtonController>(includeInactive: true)
        .First(static button => button.Content == OpenConditionContent.Shop);

    /// <summary>Notices and guides come in their own time.</summary>
    private void LookAround()
    {
        // Ends after 60 quiet rounds in a row. Another screen sets the count back, so a notice in
        // round 40 makes the wait begin anew.
        for (var quiet = 0; quiet < 60; quiet++)
        {
            Await(() =>
            {
                if (UIManager.Instance.OpenUIList.All(static screen => screen is UILobby))
                    return Stands<UILobby>();
                // The back key is pressed only when input is taken and each screen has finished
                // its animation.
                if (UIManager.CanInputLayer.CanInput && UIManager.Instance.OpenUIList.All(static screen => screen.IsAnimationEnd))
                    Input.ReportKey(Key.Back);
                quiet = 0;
                return false;
            });
            world.Frames(1);
        }
    }

    private static void Clear(ServerCall call, long stage) => call.Change(Books.Stages).Histories.Add(new()
    {
        AccountServerId = call.Account,
        StageUniqueId = stage,
        ClearTurnRecord = 1,
        FirstClearRewardReceive = call.Now,
        Star1Flag = true,
        Star2Flag = true,
        Star3Flag = true,
    });

    [Fact]
    public void A_locked_content_tells_why_and_falls_open_once()
    {
        GoHome();
        try
        {
            foreach (var (language, why) in new[] { (Language.Kr, "1-3 임무를 클리어하면 열립니다."), (Language.Jp, "1-3をクリアすると開放されます。") })
            {
                GameSetting.Language = language;
                LookAround();
                Shop.Disable!.GetComponent<ZorvButton>()!.Tap();
                Await(Stands<UIPopup_System>);
                Assert.Contains(why, string.Join(" ", The<UIPopup_System>().MessageLabels.Select(static label => label.Text)));
                The<UIPopup_System>().OnConfirmButtonClicked();
            }
        }
        finally
        {
            // Runs even if an assertion fails, so that the static setting doesn't stay Japanese
            // for later tests.
            GameSetting.Language = Language.Kr;
        }
        LookAround();
        UIManager.Instance.OpenAsync<UIWork>();
        Await(Stands<UIWork>);
        The<UIWork>().GetComponentsInChildren<OpenConditionButtonController>()
            .First(static button => button.Content == OpenConditionContent.Arena).Disable!.GetComponent<ZorvButton>()!.Tap();
        Await(Stands<UIPopup_System>);
        AtServer(static call => Clear(call, OpensShop));
        var watch = new SceneObject("watch", Scenes.Kept).AddComponent<Watch>();
        ComeAgain();
        world.Frames(120);
        // More than five animated frames show that the opening really played.
        Assert.True(watch.Seen > 5 && Shop.Enable!.ActiveInHierarchy, $"{watch.Seen}");
        watch.Seen = 0;
        ComeAgain();
        world.Frames(120);
        // On the second visit the button must be open at once, with no frame of animation.
        Assert.Equal((0, true), (watch.Seen, Shop.Enable!.ActiveInHierarchy));
    }

    [Fact]
    public void What_finds_no_room_is_told_once_and_waits_in_the_mailbox()
    {
        GoHome(static call =>
        {
            Clear(call, First);
            // The stack is full from the start, so any more of this item finds no room.
            call.Ledger.Give([new ParcelInfo(ParcelType.Item, Stone, DataManager.Need<ItemData>().GetData(Stone).StackableMax)]);
        });
        // A fixed seed gives the sweep the same rewards in each run.
        game.Random = new PseudoRandom(3);
        var mails = ZorvAccount.Instance.MailBox.Count;
        Sweep(5);
        Await(Stands<UIPopup_System>);
        Assert.Contains("우편함", string.Join(" ", The<UIPopup_System>().MessageLabels.Select(static label => label.Text)));
        The<UIPopup_System>().OnConfirmButtonClicked();
        Await(Stands<UILobby>);
        Assert.True(SessionTask.NotificationFlag.HasFlag(ServerNotificationFlag.HasUnreadMail));
        var read = NetworkTaskManager.CreateTask<ItemListNetworkTask>();
        NetworkTaskManager.Request(read);
        // The variable isn't assigned again, so this rests on the task comparing equal to null
        // once it is done.
        Await(() => read == null);
        world.Frames(60);
        // A later answer from the server must not bring the same notice back.
        Assert.False(UIManager.Instance.IsOpened<UIPopup_System>());

        void Sweep(int runs)
        {
            var task = NetworkTaskManager.CreateTask<ContentSweepNetworkTask>();
            task.Content = ContentType.CampaignExtraStage;
            task.StageId = First;
            task.Count = runs;
            NetworkTaskManager.Request(task);
        }
    }
}
