/*
 * Adds a letter to the caller's mails and reports gained levels as deeds; both only touch the
 * state of this call, which is stored later with its other pages.
 */
namespace Zorv.LocalServer;

/// <summary>Letters, and deeds that several rules share.</summary>
public sealed partial class ServerCall
{
    /// <summary>How long a letter waits whose kind says nothing else.</summary>
    private const int LetterDays = 30;

    /// <summary>
    /// Flags gather here with |=, so one letter doesn't wipe out the news of another.
    /// </summary>
    internal ServerNotificationFlag News { get; set; }

    public MailDB Send(MailType type, List<ParcelInfo>? parcels, string? sender = null, string? comment = null)
    {
        var row = DataManager.Need<MailData>().TryGetSystemMailExcel(type, out var found) ? found : default;
        // What the caller passes wins over the table's row. Without a row, or with an ExpiredDay
        // of 0 or less, the letter lasts LetterDays.
        var mail = new MailDB
        {
            ServerId = NextNumber(),
            AccountServerId = Account,
            Type = type,
            UniqueId = (long)type,
            Sender = sender ?? (row.IsEmpty ? null : row.Sender),
            Comment = comment ?? (row.IsEmpty ? null : row.Comment),
            SendDate = Now,
            ExpireDate = Now.AddDays(row.IsEmpty || row.ExpiredDay <= 0 ? LetterDays : row.ExpiredDay),
            ParcelInfos = parcels,
        };
        Change(Books.Mails).Add(mail);
        News |= ServerNotificationFlag.NewMailArrived | ServerNotificationFlag.HasUnreadMail;
        if (type == MailType.InventoryFull)
            News |= ServerNotificationFlag.InventoryFullRewardMail;
        return mail;
    }

    /// <summary>A student may have gained levels: missions count them.</summary>
    internal void Levelled(CharacterDB student, int before)
    {
        if (student.Level <= before)
            return;
        // The first deed counts the levels gained, the other two report the level reached: from 5
        // to 8 they get 3, 8 and 8.
        Did(MissionCompleteConditionType.Achieve_CharacterLevelUpCount, student.Level - before);
        Did(MissionCompleteConditionType.Reset_CharacterAtSpecificLevelCount, student.Level, student.ServerId);
        Did(MissionCompleteConditionType.Reset_SpecificCharacterAtSpecificLevel, student.Level, student.UniqueId);
    }
}
