import { native } from '../../../common/native.ts'
import { cloudAuth } from '../../core/cloud/signed-in.ts'
import { AuthService } from './auth-service.ts'
import { firebaseSignIn } from './firebase-sign-in.ts'

/** The account signed in on this device. */
export const authService = new AuthService(firebaseSignIn(cloudAuth), native?.google)
