/*
 * Confirms the edited team and sends it off, or hands a changed preset back to its owner.
 * OnClickOk runs the checks, asks if the team overlaps with others, and starts Save, which builds
 * the team from the cards with Edited and sends it through EchelonSaving. If the server answers
 * that lent characters have changed, OnAssistError notes it in assistsChanged, and Save fetches
 * the lenders' list anew instead of closing. Presets take the separate path through SavePreset,
 * without those checks and without a request of their own.
 */
using System.Collections;

namespace Zorv.Screens;

public partial class UIPopup_Formation_CharEdit
{
    /// <summary>
    /// Carries the answer from OnAssistError back to Save. It is reset before each sending, so an
    /// earlier refusal doesn't count again.
    /// </summary>
    private bool assistsChanged;

    /// <summary>The kind of team that the lenders lend for.</summary>
    protected virtual EchelonType AssistType => View?.FromUI switch
    {
        UIFormation.From.TimeAttackDungeon => EchelonType.TimeAttack,
        UIFormation.From.Conquest => EchelonType.EventContent,
        _ => EchelonType.Raid,
    };

    private IEnumerator RequestAllAssistList()
    {
        // Callers read assistList only after this routine has ended: once while the popup loads,
        // and once more when lent characters have changed.
        yield return NetworkTaskManager.Send(new ClanAllAssistListNetworkTask { EchelonType = AssistType });
        if (assistUseCountLabel != null)
            assistUseCountLabel.Text = string.Format(GameSetting.LanguageCultureInfo, DataManager.Need<LocalizeData>()
                .GetText("UI_Formation_Assist_RaidUseCount"), AssistsLeft, AssistLimit);
        // Outside conquest both numbers are 0, and the label is hidden because its daily total is
        // 0.
        var (left, ofDay) = IsForLand ? Account.ConquestContentObject.TodayConquestRentRemainCount : default;
        Utility.SetActive(assistConquestUseLabel, ofDay > 0);
        assistConquestUseLabel?.Text = string.Format(GameSetting.LanguageCultureInfo, DataManager.Need<LocalizeData>()
            .GetText("UI_CONQUESTCONQUEST_EDIT_ASSIST_DAILYLIMIT_INFO"), left, ofDay);
    }

    private bool IsForLand => View is { FromUI: UIFormation.From.Conquest };

    /// <summary>
    /// Only a world raid stage brings its own limit. Everywhere else, and when the stage isn't
    /// found, one borrowed student is allowed.
    /// </summary>
    private int AssistLimit =>
        View is { FromUI: UIFormation.From.WorldRaid } view
        && DataManager.Get<WorldRaidData>()?.TryGetStageInfo(view.StageId, out var stage) == true
        ? (int)stage.AssistCharacterLimitCount : 1;

    /// <summary>
    /// All or nothing: either the full limit or 0, never a part of it.
    /// </summary>
    private int AssistsLeft => View is UIEchelonInfo view && !FormationStage.HasAssistLeft(view.FromUI) ? 0 : AssistLimit;

    /// <summary>True when the borrowed ones may fight; otherwise the player has been told why not.</summary>
    protected virtual bool AssistFormationCheck()
    {
        var borrowed = Members.Count(static who => who.AssistDB != null);
        var main = MainCharacter.Select(static card => card.CharacterObject).OfType<CharacterObject>().ToArray();
        // The rules are tried in turn and only the first broken one is reported. A team whose main
        // members are all borrowed is refused, while one without main members passes that rule.
        // The last rule catches one UniqueId used twice, such as the player's own student beside a
        // borrowed copy of her.
        var message = "";
        if (borrowed > 0 && IsForLand && !FormationStage.HasAssistLeft(UIFormation.From.Conquest))
            message = Text("ConquestMaxAssistCountReached");
        else if (borrowed > AssistLimit)
            message = string.Format(GameSetting.LanguageCultureInfo, Text("AssistCharacterSetCountOver"), AssistLimit);
        else if (main.Length > 0 && main.All(static who => who.AssistDB != null))
            message = Text("AssistCharacterNotUseOnlyAssist");
        else if (Members.CountBy(static who => who.UniqueId).Any(static kind => kind.Value > 1))
            message = Text("AssistCharacterNotSetSameCharacter");
        if (message == "")
            return true;
        // The popup only informs. The team on the cards stays as it is and can be corrected.
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.Initialize(Text("UI_FORMATION_BUTTON_ECHELONEDIT"), message, Text("BUTTON_OK"), null));
        return false;

        static string Text(string key) => DataManager.Need<LocalizeData>().GetText(key);
    }

    protected virtual void OnClickOk()
    {
        // A preset is no team in use, so none of the checks below apply to it.
        if (FromPreset)
        {
            SavePreset();
            return;
        }
        if (View is UIEchelonInfo view && FormationStage.IsArena(view.FromUI)
            && MainCharacter.All(static card => card.CharacterObject == null))
        {
            UIFormation.Toast("Arena_Echelon_Empty");
            return;
        }
        // During the tutorial at least three main cards have to be filled.
        if (TaskManager.IsAlive && TaskManager.Instance.GetTask<TutorialTask>() is { IsTutorialState: true }
            && MainCharacter.Count(static card => card.CharacterObject != null) < 3)
        {
            UIFormation.Toast("Tutorial_Formation_CharEdit_Main_Echelon_Empty");
            return;
        }
        if (!AssistFormationCheck())
            return;
        // When other teams overlap with this one, Save starts only after the player agrees;
        // refusing leaves the popup open and the cards unchanged.
        if (EchelonSaving.OthersWith(Edited()).Any())
            UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
                popup.InitializeOkCancelWithKey("UI_FORMATION_CODE_OVERLAP_CHARACTER", () => StartRoutine(Save()), null));
        else
            StartRoutine(Save());
    }

    protected virtual IEnumerator Save()
    {
        // The hold is released on each way out of the routine, including every yield break.
        using var hold = InputProtecter.Hold(InputLayer.InitEchelon);
        var team = Edited();
        // An unchanged team is closed without sending anything.
        if (new EchelonObject(team).Equals(Account.EchelonInfo.GetEchelon(EchelonType, EchelonId)))
        {
            OnBack();
            yield break;
        }
        assistsChanged = false;
        // Counted before saving, because afterwards the account may hold the new team. ShowSupport
        // at the end needs the number before and the number after.
        var supportersBefore = Account.EchelonInfo.GetEchelon(EchelonType, EchelonId).SupportServerId.Count(static id => id != 0);
        var save = new EchelonSaving(team);
        // The error handler is passed along only where borrowed students can take part.
        yield return UIManager.Instance.StartRoutine(save.CoMoveInto(AssistUses(), HasAssists ? OnAssistError : null));
        if (assistsChanged)
        {
            yield return OfferAssistsAnew();
            yield break;
        }
        // A refused team stays on the screen as it was arranged, and can be sent again.
        if (!save.IsSaved)
            yield break;
        // The formation screen is rebuilt from the account's team, not from the cards, and before
        // this popup closes.
        if (View is UIEchelonInfo view)
            yield return view.StartRoutine(view.InitEchelon(Account.EchelonInfo.GetEchelon(EchelonType, EchelonId), true));
        OnBack();
        Formation?.ShowSupport(supportersBefore, team.SupportSlotServerIds.Count(static id => id != 0));
    }

    protected EchelonDB Edited()
    {
        var team = new EchelonDB(Account.AccountInfo.AccountServerId) { EchelonNumber = EchelonId, EchelonType = EchelonType };
        // An empty card becomes 0 and keeps its place: members on the first and third of four
        // cards give id, 0, id, 0.
        team.TryResetMain([.. MainCharacter.Select(static card => card.CharacterObject?.ServerId ?? 0)]);
        team.TryResetSupport([.. SupportCharacter.Select(static card => card.CharacterObject?.ServerId ?? 0)]);
        // The leader is read from the mark on the card. Without a marked card the id is 0.
        team.LeaderServerId = Array.Find(MainCharacter, IsLeader)?.CharacterObject?.ServerId ?? 0;
        team.SkillCardMulliganCharacterIds = [.. editingMulliganUniqueIds];
        return team;
    }

    /// <summary>
    /// Index comes before Where, so each use carries the real position of its card: a borrowed
    /// student on the third card gets 2, even if she is the only one. The number before it is 0 for
    /// main cards and 1 for support cards.
    /// </summary>
    protected List<ClanAssistUseInfo> AssistUses() =>
    [
        .. MainCharacter.Index().Where(static slot => slot.Item.CharacterObject?.AssistDB != null)
        .Select(static slot => new ClanAssistUseInfo(slot.Item.CharacterObject!.AssistDB!, 0, slot.Index)),
        .. SupportCharacter.Index().Where(static slot => slot.Item.CharacterObject?.AssistDB != null)
        .Select(static slot => new ClanAssistUseInfo(slot.Item.CharacterObject!.AssistDB!, 1, slot.Index)),
    ];

    private bool OnAssistError(ErrorPacket error)
    {
        // Only this one error code counts as a change of the lent characters; for all others the
        // result is false.
        assistsChanged = error.ErrorCode == WebAPIErrorCode.ClanAssistCharacterChanged;
        return assistsChanged;
    }

    private IEnumerator OfferAssistsAnew()
    {
        // The new list has to be there first, since the loop below removes each borrowed student
        // that it no longer contains. The player's own members stay on their cards.
        yield return RequestAllAssistList();
        UICharacterSort.ClanAssistInitialize(Account.ClanAssistInventory.assistList);
        foreach (var card in Cards)
            if (card.CharacterObject is { AssistDB: not null } lent && Account.ClanAssistInventory.FindAssist(lent.ServerId) == null)
                DisableSlot(card);
        UICharacterSort.RefreshSortList();
        UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.InitializeWithKey("ClanAssistCharacterChanged", null));
    }

    private void SavePreset()
    {
        // A new object is filled and presetDB is left untouched, so the two can be compared and
        // the owner's copy doesn't change behind its back.
        var edited = new EchelonPresetDB(presetDB!.GroupIndex, presetDB.Index)
        {
            Label = presetDB.Label,
            MulliganUniqueIds = [.. editingMulliganUniqueIds]
        };
        // Presets store UniqueId, the kind of student, where a team stores ServerId, the single
        // copy. Empty cards become 0.
        for (var i = 0; i < MainCharacter.Length; i++)
            edited.StrikerUniqueIds[i] = MainCharacter[i].CharacterObject?.UniqueId ?? 0;
        for (var i = 0; i < SupportCharacter.Length; i++)
            edited.SpecialUniqueIds[i] = SupportCharacter[i].CharacterObject?.UniqueId ?? 0;
        edited.LeaderUniqueId = Array.Find(MainCharacter, IsLeader)?.CharacterObject?.UniqueId ?? 0;
        // The callback runs only for a real change, but the popup closes either way.
        if (!IsSame(edited, presetDB))
            savePresetCallback?.Invoke(edited);
        OnBack();
    }

    /// <summary>
    /// Members are compared place by place, so swapping two of them is a change. The mulligan ids
    /// are compared as sets: their order doesn't matter, and null equals an empty list. The label
    /// is left out because SavePreset copies it unchanged.
    /// </summary>
    private static bool IsSame(EchelonPresetDB a, EchelonPresetDB b) => a.LeaderUniqueId == b.LeaderUniqueId
        && a.StrikerUniqueIds.SequenceEqual(b.StrikerUniqueIds) && a.SpecialUniqueIds.SequenceEqual(b.SpecialUniqueIds)
        && (a.MulliganUniqueIds ?? []).ToHashSet().SetEquals(b.MulliganUniqueIds ?? []);
}
