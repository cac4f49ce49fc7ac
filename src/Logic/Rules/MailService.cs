namespace Zorv.Rules;

/// <summary>How much mail is kept, and until when.</summary>
public static class MailService
{
    public const int AmountPerPage = 30;

    public static long SoftCap => ConstData.CommonData.MailStorageSoftCap;

    public static long HardCap => ConstData.CommonData.MailStorageHardCap;

    /// <summary>What all mails bring together, one entry a key.</summary>
    public static List<ParcelInfo> ExtractAttachedParcelInfos(IEnumerable<MailDB>? mailDbs) =>
        ParcelService.Total((mailDbs ?? []).SelectMany(static mail => mail.ParcelInfos ?? []));

    public static long FloorMailCountByCap(long? mailCount) => Math.Min(mailCount ?? 0, SoftCap);

    /// <summary>No value as long as everything fits.</summary>
    public static long? GetHardCapWhenMailCountOverHardCap(long? unreadMailCount, long sendingMailCount) =>
        unreadMailCount + sendingMailCount > HardCap ? HardCap : null;

    public static bool Valid(MailDB? mailDB, DateTime serverTime) =>
        mailDB is { ReceiptDate: null } && (mailDB.ExpireDate is not DateTime end || end > serverTime);
}
