/*
 * Loads a character for a screen and joins her to a chat dialog, so that a touch starts a line.
 * InitSpine collects callbacks while one load runs, and TakeOver receives the result and answers
 * them. Each load carries a number from asked; ClearSpineCharacter raises that number, by which a
 * late arrival is recognised and destroyed. The expected order is InitSpine, then OnOpened from
 * its callback or later, since the greeting needs the character. The event variant adds a season
 * and its own greeting, and pushes the character's widget behind the rest of the screen.
 */
namespace Zorv.Ui;

/// <summary>The character of a screen: fetched when the screen loads, she speaks when it opens and when she is touched.</summary>
public class SpineChatDialogContainer : Behaviour
{
    private readonly List<Action?> waiting = [];
    private bool isLoading;
    /// <summary>
    /// Number of the latest request. A load whose number differs from it has been given up.
    /// </summary>
    private int asked;

    /// <summary>A character made for this place wins over the portrait of `CharacterId`.</summary>
    public string AssetReference = "";
    public SceneObject? SpinePosition;
    public Widget? SpineRenderOrder;
    [Bind(Optional = true)] public ChatDialog? ChatDialog;
    public DialogCategory DialogCategory = DialogCategory.UILobby;
    public long CharacterId;

    public SpineCharacter? SpineCharacter { get; protected set; }

    protected override void OnCreate() => ConnectSpineCharacterCallbacks();

    /// <summary>Fetches the character once. Every call is answered, also when there is none.</summary>
    public void InitSpine(Action? callback)
    {
        // Answered at once if she is already here, or if neither an asset nor data for CharacterId
        // exists.
        if (SpineCharacter != null || AssetReference == "" && DataManager.Get<CharacterData>()?.HasCharacterData(CharacterId) != true)
        {
            callback?.Invoke();
            return;
        }
        waiting.Add(callback);
        if (isLoading)
            return;
        // Flag and number are set before the load starts, so they are right even if the loader
        // answers immediately.
        isLoading = true;
        var mine = ++asked;
        if (AssetReference == "")
            UIService.LoadPortraitSpineCharacterAsync(CharacterId, SceneObject, SpineRenderOrder, character => TakeOver(character, mine),
                false, false);
        else
            Utility.InstanceWithLoadAsync<SpineCharacter>(AssetReference, (SpinePosition == null ? SceneObject : SpinePosition).Transform,
                character =>
            {
                if (character != null)
                    SetOrder(character);
                TakeOver(character, mine);
            });
    }

    private void SetOrder(SpineCharacter character)
    {
        if (character.GetComponent<UIViewRenderQueueOrder>() is not UIViewRenderQueueOrder order)
            return;
        // With a widget to follow, the component is pointed at it. Without one it is removed,
        // after the shader's own render queue has been restored if it was already changed.
        if (SpineRenderOrder != null)
        {
            order.TargetWidget = SpineRenderOrder;
            return;
        }
        if (order.IsInitialized)
            order.SetShaderDefaultRenderQueue();
        Destroy(order);
    }

    private void TakeOver(SpineCharacter? character, int mine)
    {
        // Say load 1 is cleared, which makes asked 2, and a new InitSpine starts load 3. When 1
        // arrives it is destroyed and the callbacks go on waiting; when 3 arrives, the callbacks
        // of both requests are answered.
        if (mine == asked)
        {
            SpineCharacter = character;
            isLoading = false;
            ConnectSpineCharacterCallbacks();
        }
        else if (character != null)
        {
            Destroy(character.SceneObject);
        }
        // Somebody else is on her way.
        if (isLoading)
            return;
        // Copied and emptied first, because an answer may call InitSpine and add to the list,
        // which would break a loop over it.
        var answers = waiting.ToArray();
        waiting.Clear();
        foreach (var answer in answers)
            answer?.Invoke();
    }

    /// <summary>
    /// Runs on creation and after each accepted load, and does nothing until both the character and
    /// the dialog are there.
    /// </summary>
    protected virtual void ConnectSpineCharacterCallbacks()
    {
        if (SpineCharacter != null && ChatDialog != null)
        {
            SpineCharacter.BodyTouchCB = ChatDialog.StartDialog;
            SpineCharacter.PlayVoiceCB = ChatDialog.PlayVoiceEvent;
        }
    }

    public virtual void OnOpened()
    {
        // The dialog is set up before the touch, because the touch callback is the dialog's
        // StartDialog.
        InitChatDialog();
        if (SpineCharacter != null)
            SpineCharacter.BodyTouch();
    }

    public virtual void InitChatDialog()
    {
        if (ChatDialog != null)
            ChatDialog.Init(DialogCategory, CharacterId, DialogCondition.Enter, SpineCharacter);
    }

    public void SetSpineCollider(bool on)
    {
        // Searches hidden objects too, or an area once switched off could not be found to switch
        // it on again.
        if (SpineCharacter != null && SpineCharacter.GetComponentInChildren<TouchArea>(includeInactive: true) is TouchArea area)
            area.SceneObject.SetActive(on);
    }

    /// <summary>Also one that is still on her way.</summary>
    public void ClearSpineCharacter()
    {
        if (isLoading)
        {
            // The callbacks stay in the list; they are answered when the abandoned load arrives or
            // a newer one finishes.
            asked = asked + 1;
            isLoading = false;
        }
        if (SpineCharacter != null)
            Destroy(SpineCharacter.SceneObject);
        SpineCharacter = null;
    }

    protected override void OnDestroy() => ClearSpineCharacter();
}

/// <summary>A character of an event, which speaks of its season and of what was bought.</summary>
public sealed class SpineChatDialogContainerEvent : SpineChatDialogContainer
{
    /// <summary>Below everything that the screen shows.</summary>
    private const int PushedBack = -2000;

    private EventContentSeasonInfo? seasonInfo;
    private DialogCondition greeting = DialogCondition.Enter;
    /// <summary>
    /// Holds -90 until the first character's real depth has been read.
    /// </summary>
    private int SpineCharacterOriginalDepth = -90;

    public ChatDialogEvent? chatDialogEvent => ChatDialog as ChatDialogEvent;

    private Widget? CharacterWidget => SpineCharacter == null ? null : SpineCharacter.GetComponentInChildren<Widget>(includeInactive: true);

    protected override void ConnectSpineCharacterCallbacks()
    {
        base.ConnectSpineCharacterCallbacks();
        // This method can run more than once for the same character. Without the test for
        // PushedBack, the second run would store -2000 as the original depth.
        if (CharacterWidget is { Depth: not PushedBack } widget)
        {
            SpineCharacterOriginalDepth = widget.Depth;
            widget.Depth = PushedBack;
        }
    }

    public void OnOpened(DialogCategory category, EventContentSeasonInfo season, DialogCondition greeting = DialogCondition.Enter)
    {
        this.greeting = greeting;
        // Passes false because OnOpened sets up the dialog itself, through the override below,
        // which uses the greeting stored just before.
        InitCategoryAndSeasonInfo(category, season, false);
        OnOpened();
    }

    public override void InitChatDialog()
    {
        if (chatDialogEvent != null && seasonInfo != null)
            chatDialogEvent.Init(DialogCategory, CharacterId, greeting, seasonInfo, SpineCharacter);
    }

    /// <summary>Small events show her at her own depth.</summary>
    public void InitCategoryAndSeasonInfo(DialogCategory category, EventContentSeasonInfo season, bool initDialog)
    {
        DialogCategory = category;
        seasonInfo = season;
        if (initDialog)
            InitChatDialog();
        // Works on a character that is already loaded; before that there is no widget and the
        // depth is left alone.
        if (CharacterWidget is Widget widget
            && DataManager.Get<EventContentData>()?.TryGetSeasonInfo(season.EventContentId, EventContentType.MiniEvent, out _) == true)
            widget.Depth = SpineCharacterOriginalDepth;
    }

    /// <summary>
    /// Sets the id and loads nothing, so it belongs before InitSpine.
    /// </summary>
    public void SetRandomCharacter(EventContentSeasonInfo season, DialogCategory dialogCategory) =>
        CharacterId = DataManager.Need<CharacterDialogData>().GetRandomCharacterIdForEvent(season.EventContentId, dialogCategory);

    public void PlayDialogOnPurchase(DialogCategory dialogCategory, DialogCondition condition)
    {
        if (chatDialogEvent == null)
            return;
        // Changes the category inside the dialog; the DialogCategory of this object, used for the
        // next greeting, stays the same.
        chatDialogEvent.ChangeDialogCategory(dialogCategory, condition);
        chatDialogEvent.StartDialog(true);
    }
}
