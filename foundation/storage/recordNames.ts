/** Every record on the device stands here once. They lie on phones under these names, so none ever changes. */

/** Records of the device, whoever is signed in. */
export type DeviceRecordName =
  | 'auth_data'
  | 'vorna_app_language_v1'
  | 'vorna_app_update_last_checked_at'
  | 'vorna_browser_wallet_login_pending'
  | 'vorna_device_fingerprint_v1'
  | 'vorna_group_qr_status_v1'
  | 'vorna_okx_connect_login_return'
  | 'vorna_okx_connected_address'
  | 'vorna_okx_login_pending'
  | 'vorna_pending_browser_wallet_transfer'
  | 'vorna_pending_invite_deep_link'
  | 'vorna_pending_wallet_binding'
  | 'vorna_privacy_v1'
  | 'vorna_push_owed_end'
  | 'vorna_send_failure_v1'
  | 'vorna_pending_redpacket_chat_sync'
  | 'vorna_pending_redpacket_okx_fund'
  | 'vorna_theme_preference'
  | 'vorna_wallet_answers'
  | 'vorna_wallet_selected_chain_id';

/** Records of one account: a colon and the account's id follow the name. */
export type AccountRecordName =
  | 'vorna_message_notification_v1'
  | 'vorna:reported-targets:v1'
  | 'vorna_friend_application_history'
  | 'vorna_dropped_transfers'
  | 'vorna_followed_payments'
  | 'vorna_friend_greeting_sent'
  | 'vorna_friend_pending_wording_map'
  | 'vorna_chat_drafts_v1'
  | 'vorna_chat_list_v1'
  | 'vorna_chat_pages_v1'
  | 'vorna_conversation_scan_plans'
  | 'vorna_discover_feed'
  | 'vorna_group_announcement_read'
  | 'vorna_heard_voices'
  | 'vorna_invite_bind_eligible'
  | 'vorna_invite_bind_prompt'
  | 'vorna_merger_message_cache'
  | 'vorna_newbie_invite_bind_on_first_task_press'
  | 'vorna_pending_redpacket_okx_fund'
  | 'vorna_pending_redpacket_cards'
  | 'vorna_pending_redpacket_chat_sync'
  | 'vorna_photo_under_way'
  | 'vorna_read_notices'
  | 'vorna_redpacket_fundings'
  | 'vorna_redpacket_status_snapshots'
  | 'vorna_redpacket_sync_tasks'
  | 'vorna_selected_evm_wallet'
  | 'vorna_send_failure_v1'
  | 'vorna_transfers'
  | 'vorna_unsent_post'
  | 'vorna_untold_transfers'
  | 'vorna_wallet_bind_source'
  | 'vorna_wallet_signing_method'
  | 'vorna_wallet_token_rows';

/** Kept encrypted. */
export type SecretRecordName = 'vorna_session_secrets_v1' | 'vorna_imported_wallet_privkey';
