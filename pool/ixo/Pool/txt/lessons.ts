import type { Say } from '#pool/txt/language.ts'

/** Tips of the lessons. The first ones of a step are read out letter by letter. */
export const lessons = (t: Say) => ({
  摆球提示1: t(
    '开球时或者对手犯规后，您可以自由摆放白球。此时，白球的周围会出现如图所示的动态标记。',
    'At the break, or after a foul of your opponent, you can place the cue ball freely. A moving mark then surrounds it, as shown in the picture.',
    '開球時或者對手犯規後，您可以自由擺放白球。此時，白球的周圍會出現如圖所示的動態標記。',
  ),
  摆球提示2: t(
    '请按住白球，将它拖动到蓝色标记区域内。',
    'Please press the cue ball and drag it into the blue area.',
    '請按住白球，將它拖動到藍色標記區域內。',
  ),
  点球提示: t(
    '点击桌面上的球可以快速瞄准。请点击黑球。',
    'Tap a ball on the table to aim at it quickly. Please tap the black ball.',
    '點擊桌面上的球可以快速瞄準。請點擊黑球。',
  ),
  点大师提示: t(
    '当您很难看清目标球的运动路线时，可以使用大师瞄准。它会带您来到目标球的上方，让您看清进球的路线。请点击大师瞄准按钮。',
    'When it is hard to see where the object ball will go, use the master aim. It takes you above the object ball. Please tap the master aim button.',
    '當您很難看清目標球的運動路線時，可以使用大師瞄準。它會帶您來到目標球的上方，讓您看清進球的路線。請點擊大師瞄準按鈕。',
  ),
  大师瞄准提示: t(
    '请调整角度，让黑球对准左上角的袋口。',
    'Please adjust the angle until the black ball heads for the top-left pocket.',
    '請調整角度，讓黑球對準左上角的袋口。',
  ),
  力度提示: t(
    '请拖动力度框中的球杆来调整力度。',
    'Please drag the cue in the power meter to adjust the strength.',
    '請拖動力度框中的球桿來調整力度。',
  ),
  力度提示2: t('很好！请松开手指。', 'Well done! Please release your finger.', '很好！請鬆開手指。'),
  力度提示3: t(
    '很好！请松开手指击球。',
    'Well done! Please release your finger to shoot.',
    '很好！請鬆開手指擊球。',
  ),
  力度提示4: t(
    '请继续向右拖动，加大力度。',
    'Please drag to the right for more strength.',
    '請繼續向右拖動，加大力度。',
  ),
  力度提示5: t(
    '提示: 拖动下方力度框中的球杆可以调整力度。',
    'Tips: Drag the cue in the power meter below to adjust the strength.',
    '提示: 拖動下方力度框中的球桿可以調整力度。',
  ),
  跳球提示1: t(
    '当击球路线被阻挡时，跳球往往是摆脱困境的最后手段。请试试点击跳球按钮。',
    'When the path of your shot is blocked, a jump shot is often the last way out. Please tap the jump button.',
    '當擊球路線被阻擋時，跳球往往是擺脫困境的最後手段。請試試點擊跳球按鈕。',
  ),
  跳球提示2: t(
    '请调整角度，让白球对准黑色目标球。',
    'Please adjust the angle until the cue ball points at the black ball.',
    '請調整角度，讓白球對準黑色目標球。',
  ),
  瞄准提示1: t(
    '提示: 在屏幕上方拖动，可以快速地粗略调整击球角度。请试着瞄准黑8。',
    'Tips: Drag on the upper screen to adjust the shoot angle roughly and quickly. Please try to aim the black 8.',
    '提示: 在螢幕上方拖動，可以快速地粗略調整擊球角度。請試著瞄準黑8。',
  ),
  瞄准提示2: t(
    '提示: 在标尺区域内拖动，可以精确地微调击球角度。请试着让目标球对准袋口。',
    'Tips: Drag in the ruler area to adjust the shoot angle precisely. Please try to aim the pocket.',
    '提示: 在標尺區域內拖動，可以精確地微調擊球角度。請試著讓目標球對準袋口。',
  ),
  军师提示1: t(
    '当您不知道该怎么打时，点击屏幕右下角的头像即可得到帮助。',
    'Tap the picture at the bottom right whenever you need help.',
    '當您不知道該怎麼打時，點擊螢幕右下角的頭像即可得到幫助。',
  ),
  大师说明: t(
    '大师瞄准的精度极高。在和其他玩家对战时，每局游戏的使用次数可能会受到限制，请您谨慎使用。',
    'The master aim is extremely precise. In games against other players its uses per game may be limited, so choose them well.',
    '大師瞄準的精度極高。在和其他玩家對戰時，每局遊戲的使用次數可能會受到限制，請您謹慎使用。',
  ),
})

/** Tips of the AR lesson. */
export const surfaceLesson = (t: Say) => ({
  请看白球2: t(
    '请移动设备，让白球出现在画面中。',
    'Move your device until you see the cue ball.',
    '請移動設備，讓白球出現在畫面中。',
  ),
  请近白球2: t('请走近白球。', 'Please walk closer to the cue ball.', '請走近白球。'),
  可以摆球: t(
    '很好！请点击右下角的按钮，拿起白球。',
    'Well done! Tap the button at the bottom right to pick up the cue ball.',
    '很好！請點擊右下角的按鈕，拿起白球。',
  ),
  移动白球: t(
    '请手持设备走动，将白球移动到标记处。',
    'Walk with your device to carry the cue ball to the mark.',
    '請手持設備走動，將白球移動到標記處。',
  ),
  开始瞄准: t(
    '到位了！请再次点击按钮，放下白球。',
    'There you are! Tap the button again to put the cue ball down.',
    '到位了！請再次點擊按鈕，放下白球。',
  ),
  请看白球: t('请让白球保持在画面中。', 'Please keep the cue ball in sight.', '請讓白球保持在畫面中。'),
  请近白球: t(
    '离白球太远了，请走近一些。',
    'The cue ball is too far away. Please come closer.',
    '離白球太遠了，請走近一些。',
  ),
  瞄准黑球: t(
    '请绕着球桌走动，让瞄准线对准黑球。',
    'Walk around the table until the aim line meets the black ball.',
    '請繞著球桌走動，讓瞄準線對準黑球。',
  ),
  瞄准袋口: t(
    '很好！请继续微调，让黑球对准袋口。',
    'Good! Now move a little until the black ball heads for the pocket.',
    '很好！請繼續微調，讓黑球對準袋口。',
  ),
  开始拉杆: t(
    '瞄准了！请按住下方的球杆，向下拖动。',
    'On target! Press the cue below and drag it down.',
    '瞄準了！請按住下方的球桿，向下拖動。',
  ),
  向下拉杆: t('请向下拖动球杆。', 'Drag the cue down.', '請向下拖動球桿。'),
  向下拉杆2: t(
    '继续向下拖动，加大力度。',
    'Keep dragging down for more strength.',
    '繼續向下拖動，加大力度。',
  ),
  松手击球: t('松开手指击球！', 'Release your finger to shoot!', '鬆開手指擊球！'),
})
